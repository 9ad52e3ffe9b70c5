import type { StatusValue } from 'core/module/status/Status';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Somebody wants to give a shift away. */
export class SwapRequest extends Model {
  id?: number;
  reason?: string;
  created?: string;
  status?: StatusValue;
  user?: Partial<Pick<User, 'id' | 'firstName' | 'lastName'>>;
  /** Not set when it is offered to everybody. */
  receiver?: Partial<User>;
  /** Who has decided on it. */
  editor?: Partial<User>;
  /** The current user wants to take the shift. */
  applied?: boolean;

  constructor(parameters?: Partial<SwapRequest>, serialized?: boolean) {
    super(SerializerMapping.SwapRequest);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.user = _.pick(this.user ?? {}, ['id', 'firstName', 'lastName']);
  }
}
