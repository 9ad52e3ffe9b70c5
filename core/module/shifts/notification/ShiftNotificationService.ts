import { Injectable, inject } from '@angular/core';
import { ABSENCES_UPDATE } from 'core/module/absences/ABSENCES_UPDATE';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceNotificationModal } from 'core/module/absences/notification/AbsenceNotificationModal';
import type { PushNotice } from 'core/module/shifts/notification/PushNotice';
import { PushReceiverStorage } from 'core/module/shifts/notification/PushReceiverStorage';
import { ShiftNotificationModal } from 'core/module/shifts/notification/ShiftNotificationModal';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { service } from 'core/utils/service';

interface Received {
  notice: PushNotice;
  /** Whom it is for. */
  userId?: number;
  /** In ms since 1970. */
  at: number;
}

/** A notice that came so long before the login is still news. */
const HELD_FOR_MS = 120_000;
const VIBRATION_MS = 500;

/** Shows what the office tells by push message about shifts and absences. Only its receiver gets to see it. */
@Injectable({ providedIn: 'root' })
export class ShiftNotificationService {
  private readonly absences = inject(AbsenceDAO);
  private readonly absenceModal = inject(AbsenceNotificationModal);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationService);
  private readonly receiver = inject(PushReceiverStorage);
  private readonly screen = inject(ScreenWatcher);
  private readonly shifts = inject(ShiftDAO);
  private readonly shiftModal = inject(ShiftNotificationModal);
  private readonly states = inject(StateService);
  private readonly users = inject(UserDAO);
  private readonly vibration = inject(VibrationService);
  /** The newest that came while its receiver was not there. */
  private held?: Received;

  init(): void {
    const { LOGIN_COMPLETE, REMOTE_NOTIFICATION } = this.hooks.HOOK;
    this.hooks.register(REMOTE_NOTIFICATION, (notice: PushNotice) => {
      const received = { notice, userId: this.receiver.get(), at: Date.now() };
      this.receive(received).catch((error: unknown) => void this.log.warn('A push message cannot be shown', error));
    });
    this.hooks.register(LOGIN_COMPLETE, () => this.replay());
  }

  private async receive(received: Received): Promise<void> {
    if (this.isThere(received)) {
      await this.screen.waitForActivation();
      return this.present(received);
    }
    this.held = received;
    // A colleague who works with the phone has nothing to do with it.
    if (this.states.isLoggedIn()) {
      // He is there already, and the test of his alarm may take longer than a login.
      if (this.users.getCurrent()?.id === received.userId) received.at = Infinity;
      return;
    }
    const { gcm } = received.notice;
    this.vibration.vibrate(VIBRATION_MS);
    if (!gcm || !this.screen.isActive()) return;
    await this.notifications.show(gcm.title, gcm.body, this.notifications.CHANNEL.SHIFTS, { alwaysShow: true });
  }

  private replay(): void {
    const { held } = this;
    this.held = undefined;
    const user = this.users.getCurrent();
    if (held && Date.now() - held.at < HELD_FOR_MS) this.present(held);
    if (user?.modules.roster) this.receiver.set(user.id);
  }

  /** At work: a notice would lead him past the test of his alarm, or the choice of a new password. */
  private isThere({ userId }: Received): boolean {
    return this.states.isChildStateOf(State.START) && userId !== undefined && this.users.getCurrent()?.id === userId;
  }

  private present(received: Received): void {
    const { absence, shiftCase, shiftCases, ...data } = received.notice.data ?? {};
    if (!this.isThere(received) || !(absence ?? shiftCase ?? shiftCases)) return;
    const subject = (data.subject ?? '').replaceAll('_SHORT', '');
    const publisher = _.formatUserName(data.publisher, { firstNameFirst: true }) ?? '';
    if (absence) {
      const mapped = this.absences.map({ ...absence, entities: { absenceType: absence.type } });
      this.hooks.execute(ABSENCES_UPDATE);
      this.absenceModal.show(subject.replaceAll('_FOR_YOU', ''), [mapped], publisher);
    } else {
      const records = shiftCase ? [shiftCase] : (shiftCases ?? []);
      const cases = records.map((record) => this.shifts.mapCase(record));
      this.shiftModal.show(subject, cases, publisher);
      this.shifts.fetchShiftCases().catch(() => undefined); // the list that is there has to do
    }
    this.vibration.vibrate(VIBRATION_MS);
  }
}

/** Start-up step. */
export function startShiftNotices(): void {
  service(ShiftNotificationService).init();
}
