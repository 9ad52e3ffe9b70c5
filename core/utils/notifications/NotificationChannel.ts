import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { translate } from 'core/utils/translation/translate';

/** What notifications of one kind have in common. */
export class NotificationChannel extends Model {
  /** Also the key of its name. */
  id!: string;
  /** As the phone's settings show it. */
  name?: string;
  /** From -2, hidden away, to 2, which pops up. */
  priority = 0;
  /** "#CB403D" */
  color?: string;
  /** How long the phone keeps a notification, in ms. */
  timeout?: number;

  constructor(parameters?: Partial<NotificationChannel>, serialized?: boolean) {
    super(SerializerMapping.NotificationChannel);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.name ??= translate(this.id);
  }
}
