/*
 * Turns a server record into a User and gives the fields their names in the app. Modules and
 * permissions are worked out rather than copied: a developer's flag goes before the booked module,
 * and the rights depend on the phone's settings. The table of rights must name each key of
 * Permissions, or it does not compile.
 */
import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { Modules, Permissions, User } from 'core/module/user/User';
import type { UserRecord } from 'core/module/user/UserRecord';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';

/** The server's name of each right. */
const rights: Readonly<Record<keyof Permissions, string>> = {
  admin: 'app.admin',
  adminEditTours: 'portal.tours.edit',
  keys: 'app.keys',
  files: 'app.files',
  memos: 'app.memos',
  workTimeTrack: 'app.user.timetrack',
  zoneTimeTrack: 'app.zone.timetrack',
};

@Injectable({ providedIn: 'root' })
export class UserMapper {
  private readonly config = inject(Config);
  private readonly devices = inject(DeviceDAO);

  map(record: UserRecord): User {
    const { id, username, firstName, lastName } = record;
    return new User({
      id,
      username,
      firstName,
      lastName,
      personnelNumber: record.personnel_number,
      tagId: record.authCardTagId || undefined,
      clientId: record.parent_group_id,
      requirePasswordChange: record.require_password_change,
      modules: this.modulesOf(record),
      permissions: this.permissionsOf(record),
    });
  }

  private modulesOf({ modules }: UserRecord): Modules {
    const { casesModule, rosterModule } = this.config.stage.dev.mock.flags;
    // With ?? a flag of false still switches a module off; only an unset flag lets the record
    // decide.
    return {
      roster: rosterModule ?? modules?.roster?.activated,
      cases: casesModule ?? modules?.case_system?.activated,
    };
  }

  /** Who only clocks his time at a shared phone has no settings there, and gets no rights to look at. */
  private permissionsOf({ permissions }: UserRecord): Permissions | undefined {
    if (permissions?.length && !this.devices.getSettings()) return undefined;
    // Goes by the table, not by the record: 'app.keys' with 'app.unknown' gives keys true, the
    // other rights false, and the unknown name is dropped.
    return _.mapValues(rights, (name) => !!permissions?.includes(name));
  }
}
