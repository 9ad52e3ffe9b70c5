import { sites } from 'server/company/zones';

export type Permission =
  | 'app.admin'
  | 'portal.tours.edit'
  | 'app.keys'
  | 'app.files'
  | 'app.memos'
  | 'app.user.timetrack'
  | 'app.zone.timetrack';

export interface Modules {
  roster: { activated: boolean };
  case_system: { activated: boolean };
}

export interface User {
  id: number;
  username: string;
  password: string;
  firstName: string;
  lastName: string;
  personnel_number: string;
  /** Tag id of the identity card; empty without one. */
  authCardTagId: string;
  /** Supervisors see only their own group. */
  parent_group_id: number;
  require_password_change: boolean;
  permissions: Permission[];
  modules: Modules;
  /** Office staff work in the portal only. */
  mayUseApp: boolean;
  /** The sites that the user is assigned to. */
  zoneIds: number[];
}

/** Katrin Vogel, who also speaks for the office. */
export const SUPERVISOR_ID = 102;

const GUARD: Permission[] = ['app.keys', 'app.files', 'app.memos', 'app.user.timetrack', 'app.zone.timetrack'];
const SUPERVISOR: Permission[] = [...GUARD, 'app.admin', 'portal.tours.edit'];

function employee(id: number, username: string, firstName: string, lastName: string, more: Partial<User> = {}): User {
  return {
    id,
    username,
    password: username,
    firstName,
    lastName,
    personnel_number: `FW-${id}`,
    authCardTagId: '',
    parent_group_id: 1,
    require_password_change: false,
    permissions: [...GUARD],
    modules: { roster: { activated: true }, case_system: { activated: true } },
    mayUseApp: true,
    zoneIds: [sites.warehouse, sites.transshipment, sites.headOffice],
    ...more,
  };
}

/** Everybody's password is the user name. */
export function employees(): User[] {
  return [
    employee(101, 'guard', 'Jonas', 'Brandt', { authCardTagId: '04A2B3C4' }),
    employee(SUPERVISOR_ID, 'supervisor', 'Katrin', 'Vogel', {
      permissions: [...SUPERVISOR],
      zoneIds: Object.values(sites),
    }),
    employee(103, 'nowak', 'Aleksandra', 'Nowak', { authCardTagId: '04A2B3C5' }),
    employee(104, 'yildiz', 'Mehmet', 'Yıldız', { zoneIds: [sites.residentialPark] }),
    employee(105, 'hoffmann', 'Lena', 'Hoffmann', {
      permissions: ['app.memos'],
      modules: { roster: { activated: false }, case_system: { activated: false } },
    }),
    employee(106, 'trainee', 'Tim', 'Schäfer', { require_password_change: true }),
    employee(107, 'newcomer', 'Samira', 'Haddad', { zoneIds: [] }),
    employee(108, 'office', 'Dieter', 'Krause', { mayUseApp: false }),
    employee(109, 'petersen', 'Ole', 'Petersen', { parent_group_id: 2, authCardTagId: '04A2B3C9' }),
  ];
}

/** A user as other records name him. */
export function person({ id, username, firstName, lastName }: User) {
  return { id, username, firstName, lastName };
}
