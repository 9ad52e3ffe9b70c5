import { clock } from 'phone/testing/clock';
import type { AlarmCheckController } from 'core/module/alarm/loginCheck/AlarmCheckController';
import { PopupService } from 'core/utils/popup/PopupService';
import { during } from 'tests/randomShifts/during';
import { MINUTE, MOMENT_MS, type Night } from 'tests/randomShifts/Night';

/** He unplugs his phone when it lasts for the night. */
const CHARGED = 40;
const ENOUGH_TO_START = 5;

/** What a guard does who works alone, as long as he can. */
export class LoneGuard {
  constructor(private readonly night: Night) {}

  async act(): Promise<void> {
    const { night } = this;
    const { phone } = night;
    this.charge();
    if (phone.isOff) return this.startPhone();
    if (phone.isAsleep && !(await this.takeOut())) return;
    if (phone.app.guard && night.isLeaving) return;
    if (!phone.app.guard) return this.endLeftOverAlarm() || !night.chance(4) ? undefined : this.goOnDuty();
    if (night.chance(400)) return this.changePhone();
    if (night.chance(300)) return this.logOut();
    if (!phone.app.alarmTest && night.chance(500)) this.pressKey();
    this.answerPopups();
    if (phone.app.alarmTest) return this.tryAlarm(phone.app.alarmTest);
    if (this.wantsPhone()) this.touch();
  }

  async goOnDuty(): Promise<void> {
    const { night } = this;
    night.tell('he logs in');
    const isDone = await during(night.phone.app.logIn(night.guard.username), '1 min');
    night.noteSign();
    night.isLeaving = false;
    if (night.phone.app.guard) night.isWatched = true;
    else night.tell(`no login${isDone ? '' : ' yet'}`);
  }

  async open(): Promise<void> {
    const { night } = this;
    await during(night.phone.app.open(), '1 min');
    night.isLeaving = false;
    night.keyAt = undefined;
    night.handledAt = clock.now();
    // The app counts on from his last sign of life, unless that seems to be long ago.
    const isOver = clock.now() - night.signAt > night.alarmAfterMs;
    if (night.signAt < night.clockTurnedAt) {
      night.signs.length = 0; // it may ask him at once, whatever he did before
    } else if (isOver) return night.noteSign();
    else if (night.isHeard(night.signAt)) return;
    night.signAt = clock.now(); // an older one counts, and may be over
    if (!night.phone.app.guard) night.isSignSent = false; // he has to log in anew
  }

  private wantsPhone(): boolean {
    return this.night.chance(this.night.mood === 'busy' ? 8 : 200);
  }

  private charge(): void {
    const { phone } = this.night;
    const { level, isPlugged } = phone.battery;
    const isWrong = isPlugged ? level >= CHARGED : !level;
    if (isWrong && this.night.chance(10)) phone.setBattery({ isPlugged: !isPlugged });
  }

  private async startPhone(): Promise<void> {
    const { night } = this;
    if (!night.chance(5)) return;
    if (night.phone.battery.level < ENOUGH_TO_START) return night.chance(10) ? this.changePhone() : undefined;
    night.phone.restart();
    night.tell('he starts the app');
    await this.open();
  }

  private async takeOut(): Promise<boolean> {
    if (!this.wantsPhone()) return false;
    this.night.tell('he takes the phone out of his pocket');
    await this.night.wakePhone();
    return true;
  }

  private touch(isAnswer = false): void {
    document.body.dispatchEvent(new Event('touchstart'));
    this.night.noteSign(isAnswer);
    this.night.tell(isAnswer ? 'he answers the warning' : 'he touches the screen');
  }

  private answerPopups(): void {
    const { night } = this;
    const popup = night.phone.app.get(PopupService).open.at(-1);
    if (!popup?.buttons.length || popup.lockedText || !night.chance(3)) return;
    const isNews = popup.settings.title === 'Attention' && !night.isSirenOn; // he has not heard it yet
    if (isNews && !night.phone.app.alarmTest) return;
    const isWarning = popup.settings.title === 'Warning';
    this.touch(isWarning);
    if (!isWarning) night.tell(`he taps "${popup.settings.subTitle ?? popup.settings.title}"`);
    popup.tap(popup.buttons[0], new Event('click'));
  }

  /** It lies over the login form. */
  private endLeftOverAlarm(): boolean {
    const alarm = this.night.phone.app.get(PopupService).open.find(({ settings }) => settings.staysOpen);
    if (!alarm) return false;
    this.touch();
    alarm.tap(alarm.buttons[0], new Event('click'));
    return true;
  }

  private holdKey(): void {
    const { sosKey } = this.night.phone.handset;
    sosKey?.(4000);
    sosKey?.();
    this.night.signAt = this.night.handledAt = clock.now();
  }

  private pressKey(): void {
    const { night } = this;
    const now = clock.now();
    night.tell('he holds the red key');
    const isUp = night.isSirenOn || now - (night.keys.at(-1) ?? 0) < MINUTE;
    this.holdKey();
    night.keys.push(now);
    if (isUp) return; // one more changes nothing
    night.reports.push(now);
    night.keyAt = now;
  }

  /** Before each shift: he holds the key, listens, and waits for the control centre. Anything may come between. */
  private tryAlarm(test: AlarmCheckController): void {
    if (!this.night.chance(3)) return;
    if (!test.alarmButtonActive) {
      this.night.tell('he tries out the red key');
      this.holdKey();
    } else if (test.soundPlayed) {
      this.touch();
      this.night.tell('he has heard the siren');
      test.userConfirmedSound();
    }
  }

  private async changePhone(): Promise<void> {
    const { night } = this;
    night.onDutySince = undefined;
    const before = night.phone;
    before.putDown();
    before.battery.level = 100; // its place is on the charger
    night.phone = night.otherPhone;
    night.phone.pickUp();
    night.tell('he takes the other phone');
    night.signs.length = night.reports.length = 0; // this phone knows nothing of them
    await this.open();
    night.signAt = clock.now(); // it may begin to count only now
  }

  private async logOut(): Promise<void> {
    const { night } = this;
    night.tell('he logs out');
    night.noteSign();
    night.isLeaving = true;
    night.isWatched = false;
    await during(night.phone.app.logOutProperly(), MOMENT_MS);
  }
}
