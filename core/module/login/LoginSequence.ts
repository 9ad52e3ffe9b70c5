/*
 * Takes a login from credentials to a loaded session by awaiting one request after another and
 * handing the same canceller to each. The user returned by the server becomes the current one in
 * the middle of this, and the later steps build on that. A failure up to the languages rejects
 * run(), while the extras after them swallow theirs unless the request was canceled. Nothing is
 * rolled back here, so a login that breaks off late leaves its user set.
 */
import { Injectable, inject } from '@angular/core';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { UnsentRequests } from 'core/module/login/UnsentRequests';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import type { Credentials } from 'core/module/user/Credentials';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { UserSessionStorage } from 'core/module/user/UserSessionStorage';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import { Log } from 'core/utils/log/Log';
import { ClientStorage } from 'core/utils/update/ClientStorage';

type Canceller = PromiseLike<unknown>;

/** What a login loads. Each step begins when the one before it has succeeded. */
@Injectable({ providedIn: 'root' })
export class LoginSequence {
  private readonly beacons = inject(BeaconDAO);
  private readonly cases = inject(CaseDAO);
  private readonly client = inject(ClientStorage);
  private readonly currentUser = inject(UserSessionStorage);
  private readonly devices = inject(DeviceDAO);
  private readonly hooks = inject(HookService);
  private readonly languages = inject(LanguageDAO);
  private readonly log = inject(Log);
  private readonly shifts = inject(ShiftDAO);
  private readonly tours = inject(TourCaseDAO);
  private readonly unsent = inject(UnsentRequests);
  private readonly users = inject(UserDAO);
  private readonly workTimes = inject(WorkTimeTrackDAO);

  async run(credentials: Credentials, canceller: Canceller): Promise<void> {
    // Comes first because it brings the token of the session. A rejection here ends the login
    // before any user is set.
    await this.users.login(credentials, canceller);
    // Before the user: his rights depend on them.
    await this.devices.loadSettings(canceller);
    const user = await this.users.get(credentials, canceller);
    this.begin(user);

    // Has to follow begin(), whose hook opens the queue, and precedes the loading of work times,
    // so that older reports reach the server first.
    await this.unsent.deliver(canceller);
    await this.workTimes.assignToUser(user, canceller);
    this.logUser(user);
    await this.beacons.fetch(canceller);
    await this.languages.fetchLanguages(canceller);
    await this.loadExtras(user, canceller);
  }

  /** The queue opens his database on the hook: he has to be the current user by then. */
  private begin(user: User): void {
    // The result of set() is not waited for: the hook follows in the same turn, and its handlers
    // already find the user.
    void this.currentUser.set(user);
    this.hooks.execute(this.hooks.HOOK.LOGIN_VALID);
    if (user.clientId) this.client.set(user.clientId);
  }

  /** A guard can work without these. */
  private async loadExtras({ modules }: User, canceller: Canceller): Promise<void> {
    // Each step has its own catch, so failing cases do not keep the shifts from being loaded. A
    // user without modules skips both.
    if (modules?.cases) await this.cases.fetchCases(canceller).catch(this.goOn('Can not load cases'));
    if (modules?.roster) await this.shifts.fetchMyShiftCases(canceller).catch(this.goOn('Can not load shifts'));
    // Asked for whatever the modules say. Without a message a failure here leaves no entry from
    // goOn().
    await this.tours.getUnfinishedCases(canceller).catch(this.goOn());
  }

  private goOn(message?: string): (failure: unknown) => void {
    // Throwing inside the catch handler rejects the awaited step and with it run(). Returning lets
    // the sequence continue as if the step had succeeded.
    return (failure) => {
      // The user wants no login any more.
      if (failure instanceof HTTPReject && failure.options?.canceled) throw failure;
      if (message) void this.log.error(message, failure);
    };
  }

  /** Neither names nor the id of the card. */
  private logUser({ id, clientId, permissions, timeTrack }: User): void {
    const { file } = this.log;
    void file.info('User', { id, clientId });
    // Only the names of granted rights are written: { keys: true, admin: false } gives ["keys"].
    void file.info('Permissions', Object.keys(_.pickBy(permissions ?? {}, (isGranted) => isGranted)));
    if (!timeTrack) return;
    void file.info('Timetrack', _.pick(timeTrack, ['start', 'end']));
    for (const pause of timeTrack.breaks ?? []) void file.info('Timetrack break', _.pick(pause, ['start', 'end']));
  }
}
