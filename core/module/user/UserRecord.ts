/** A user as the server sends him. */
export interface UserRecord {
  id: number;
  username?: string;
  firstName?: string;
  lastName?: string;
  /** Empty without an identity card. */
  authCardTagId?: string;
  require_password_change?: boolean;
  parent_group_id?: number;
  personnel_number?: string;
  modules?: { roster?: { activated?: boolean }; case_system?: { activated?: boolean } } | null;
  permissions?: string[] | null;
}
