import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

const noPermissions = {
  admin: false,
  adminEditTours: false,
  keys: false,
  files: false,
  memos: false,
  workTimeTrack: false,
  zoneTimeTrack: false,
};

/** What the user may do. */
export type Permissions = typeof noPermissions;

/** What the company has booked: shifts and absences, and cases. */
export interface Modules {
  roster?: boolean;
  cases?: boolean;
}

export class User extends Model {
  id!: number;
  firstName?: string;
  lastName?: string;
  username?: string;
  /** As typed at the login, for as long as the app runs. Not enumerable: so it is never stored, copied or logged. */
  password?: string;
  /** Of the identity card. */
  tagId?: string;
  /** The running work time. */
  timeTrack?: WorkTimeTrack | null;
  requirePasswordChange?: boolean;
  /** The company that the user belongs to. */
  clientId?: number;
  personnelNumber?: string;
  modules: Modules = { roster: undefined, cases: undefined };
  /** Not set for a user of the standalone time clock. */
  permissions?: Permissions = { ...noPermissions };

  constructor(parameters?: Partial<User>, serialized?: boolean) {
    super(SerializerMapping.User);
    Object.defineProperty(this, 'password', { enumerable: false });
    this.construct(parameters, serialized);
  }
}
