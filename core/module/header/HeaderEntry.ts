import { ColorName } from 'core/utils/Color';
import { Model } from 'core/utils/model/Model';
import { Priority } from 'core/utils/Priority';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export interface HeaderNotification {
  /** Shown when there is no icon. */
  number?: number;
  icon?: string;
  color?: ColorName;
  /** The badge fades in quickly whenever this turns true. */
  flash?: boolean;
  /** The fade-in repeats without end. */
  flashInfinite?: boolean;
}

/** What a feature puts into the bar at the top. It changes the fields while the app runs, and the bar follows. */
export class HeaderEntry extends Model {
  priority: number = Priority.LOW;
  /** Style class of the button in the bar. */
  class?: string;
  /** Translation key. */
  label?: string;
  /** A short live text that the bar shows instead of the label: a count-down, the hours worked. */
  pill?: string;
  path?: string;
  open?: () => unknown;
  /** Name of an icon. */
  icon?: string;
  notification?: HeaderNotification;
  /** Translation key of a bubble below the button: "NEW_MEMO". */
  advertisement?: string;

  constructor(parameters?: Partial<HeaderEntry>, serialized?: boolean) {
    super(SerializerMapping.HeaderEntry);
    this.construct(parameters, serialized);
  }
}
