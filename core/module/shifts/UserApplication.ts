/*
 * Holds one user's application for a shift, as a model with its own serializer mapping. The user
 * is cut down to id and names, so no other user data travels with the application.
 */
import { Status, StatusValue } from 'core/module/status/Status';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Somebody wants to work a shift. */
export class UserApplication extends Model {
  id?: number;
  status?: StatusValue;
  user?: Partial<Pick<User, 'id' | 'firstName' | 'lastName'>>;

  constructor(parameters?: Partial<UserApplication>, serialized?: boolean) {
    super(SerializerMapping.UserApplication);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    // Fills in only a missing status; one that was passed in stays.
    this.status ??= Status.PENDING;
    this.user = _.pick(this.user ?? {}, ['id', 'firstName', 'lastName']);
  }
}
