/*
 * Draws by lot, once a round, what befalls the guard, his phone, its network and the server. The
 * chances depend on the present state, so a trouble usually ends sooner than the next one begins.
 * Whatever changes what the server or the phone can still know is written into the shared Night,
 * and every end of the app goes through kill, which strikes out what is lost with it.
 */
import { clock } from 'phone/testing/clock';
import type { Fault } from 'server/http/Failures';
import { during } from 'tests/randomShifts/during';
import { HOUR, MINUTE, type Night } from 'tests/randomShifts/Night';

const OUTAGES: Fault[] = [
  { kind: 'silence' },
  { kind: 'disconnect' },
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'html' },
  { kind: 'empty' },
  { kind: 'internalError' },
];
const LOW_BATTERY = 15;

/** All that may happen to a guard, his phone and its network. Each is asked once a moment. */
export class Mishaps {
  /**
   * Set while an outage lasts, so it also tells that there is one and keeps a second from
   * starting.
   */
  private endOutage?: () => void;
  private wakesAt = 0;

  constructor(private readonly night: Night) {}

  async happen(): Promise<void> {
    this.network();
    this.server();
    this.storage();
    this.clock();
    this.battery();
    this.permissions();
    // Battery and permissions may have ended the app by now; crash and sleep then find the phone
    // off and leave it alone. Both are awaited, so the guard acts only after a restart or a waking
    // has had its time.
    await this.crash();
    await this.sleep();
    this.health();
  }

  private network(): void {
    const { night } = this;
    const { phone } = night;
    // At ten seconds a round, one in 60 means about ten minutes online, and one in 25 about four
    // minutes offline.
    if (!night.chance(phone.isOnline ? 60 : 25)) return;
    const isNoticed = !night.chance(3);
    phone.setNetwork(!phone.isOnline, isNoticed);
    night.tell(`network ${phone.isOnline ? 'on' : 'off'}${isNoticed ? '' : ', unnoticed'}`);
  }

  private server(): void {
    const { night } = this;
    if (!this.endOutage && night.chance(120)) {
      const fault = OUTAGES[night.between(0, OUTAGES.length - 1)];
      this.endOutage = night.server.fail(fault);
      // Silence is kept apart from the other faults because noteSign does not count on an answer
      // being sent again while a request hangs.
      night.isServerSilent = fault.kind === 'silence';
      night.tell(`server fails: ${JSON.stringify(fault)}`);
    } else if (this.endOutage && night.chance(15)) {
      this.endOutage();
      this.endOutage = undefined;
      night.isServerSilent = false;
      night.tell('server works');
    }
    night.isServerDown = !!this.endOutage;
  }

  private storage(): void {
    const { night } = this;
    const { databases } = night.phone;
    if (!night.chance(databases.refused ? 20 : 400)) return;
    // This has to be read before the next line flips the field, which is both the pattern and the
    // sign that storage refuses.
    if (databases.refused) night.storageMendedAt = clock.now();
    databases.refused = databases.refused ? undefined : /INTO requests/;
    night.tell(`storage ${databases.refused ? 'takes nothing' : 'works'}`);
  }

  private clock(): void {
    const { night } = this;
    if (!night.chance(400)) return;
    const hours = night.chance(2) ? 1 : -1;
    night.phone.moveClock(hours * HOUR);
    // Only a turn back while the app runs awake leaves no mark. An hour ahead, or any turn while
    // it is off or asleep, sets clockTurnedAt; an hour ahead also drops the signs not yet heard
    // and the reports.
    const isFollowed = hours < 0 && !night.phone.isOff && !night.phone.isAsleep;
    if (!isFollowed) night.clockTurnedAt = clock.now();
    if (hours > 0) night.forgetWhatWaits();
    night.tell(`clock turned by ${hours} h`);
  }

  /** A percent in two or three minutes, and back in one. */
  private battery(): void {
    const { night } = this;
    const { phone } = night;
    const { level, isPlugged } = phone.battery;
    if (!night.chance(isPlugged ? 6 : 15)) return;
    // An empty phone that is not plugged in stays at 0 and does not go below.
    if (!isPlugged && !level) return;
    phone.setBattery({ level: level + (isPlugged ? 1 : -1) });
    // The level is the one before the change: the step from 15 to 14 is told, and 14 is the first
    // that sleep takes for low.
    if (level === LOW_BATTERY && !isPlugged) night.tell('the battery is low');
    if (!phone.battery.level && !phone.isOff) this.kill('the battery is empty');
  }

  /** The system ends an app that loses one. */
  private permissions(): void {
    const { night } = this;
    const { phone } = night;
    for (const name of ['calls', 'location'] as const) {
      // One in 1200 rounds is about three hours and twenty minutes, so a permission is seldom lost
      // in a shift; one in 60 gives it back after about ten minutes.
      if (!night.chance(phone.permissions[name] ? 1200 : 60)) continue;
      phone.permissions[name] = !phone.permissions[name];
      if (name === 'calls') night.callsAllowedAt = clock.now();
      night.tell(`permission for ${name} ${phone.permissions[name] ? 'given' : 'taken away'}`);
      // If both permissions go in one round, the second finds the phone off and does not kill the
      // app twice.
      if (!phone.permissions[name] && !phone.isOff) this.kill('the system ends the app');
    }
  }

  /** At times the system starts the app anew, without anybody touching the phone. */
  private async crash(): Promise<void> {
    const { night } = this;
    const { phone } = night;
    if (phone.isOff || !night.chance(500)) return;
    // A count that is over, if only by the clock, means to the app that somebody has opened it.
    const isCounting = clock.now() - night.signAt < night.alarmAfterMs && night.isHeard(night.signAt);
    // All of this is asked before the kill, which resets the sleep and strikes out signs. When it
    // is false the phone stays off until the guard starts it.
    const isAlone = night.chance(2) && !phone.isAsleep && isCounting && night.signAt > night.clockTurnedAt;
    this.kill('the app is killed');
    if (!isAlone) return;
    phone.restart();
    night.tell('it starts anew by itself');
    night.isLeaving = false;
    night.keyAt = undefined;
    await during(phone.app.open(), '1 min');
  }

  private kill(why: string): void {
    const { night } = this;
    // For a minute after the storage is mended, a refused report may still exist only in the app,
    // so a kill in that time loses it too.
    const isUnstored = night.phone.databases.refused || clock.now() - night.storageMendedAt < MINUTE;
    if (isUnstored) night.reports.length = 0;
    night.phone.kill();
    night.forgetUnheardSigns(); // they belong to this start of the app
    night.onDutySince = undefined;
    night.tell(why);
  }

  /** Not while it calls for help: then the app is in front. */
  private async sleep(): Promise<void> {
    const { night } = this;
    const { phone } = night;
    if (phone.isAsleep) {
      // The guard may have taken the phone out earlier; the time is then stale, and the next sleep
      // sets it anew.
      if (clock.now() < this.wakesAt) return;
      await night.wakePhone();
      night.tell('the phone wakes up');
    } else if (!phone.isOff && !night.isSirenOn && !night.keyAt) {
      const isTired = night.chance(phone.battery.level < LOW_BATTERY ? 60 : 250);
      if (!isTired || phone.handset.isCalling) return; // the siren follows
      // Half of the sleeps last 1 to 8 minutes, the others 1 to 60.
      this.wakesAt = clock.now() + night.between(1, night.chance(2) ? 8 : 60) * MINUTE;
      phone.fallAsleep();
      night.sleptAt = clock.now();
      night.tell('the phone falls asleep');
    }
  }

  /**
   * He lies for about 33 minutes on average, one in 200 rounds, and is busy when found. While he
   * lies, the shift goes on without his acts.
   */
  private health(): void {
    const { night } = this;
    if (night.mood === 'unconscious') {
      if (!night.chance(200)) return;
      night.mood = 'busy';
      night.tell('he is found');
    } else if (night.chance(300)) {
      night.mood = 'unconscious';
      night.tell('he falls');
    } else if (night.chance(60)) {
      night.mood = night.mood === 'busy' ? 'calm' : 'busy';
    }
  }
}
