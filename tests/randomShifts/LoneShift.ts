/*
 * Plays three hours of one guard's work on the test clock. In each round mishaps come first, then
 * the guard and the control centre act, ten seconds pass and the judge compares. All share one
 * Night, whose seeded generator they draw from in turn, so one more draw or another order changes
 * the rest of the night.
 */
import { clock } from 'phone/testing/clock';
import type { DevServer } from 'server/DevServer';
import { Judge } from 'tests/randomShifts/Judge';
import { LoneGuard } from 'tests/randomShifts/LoneGuard';
import { Mishaps } from 'tests/randomShifts/Mishaps';
import { HOUR, MOMENT_MS, Night } from 'tests/randomShifts/Night';

const SHIFT_MS = 3 * HOUR;

/** A guard works alone at night, with all that may happen to him, his phone and its network. */
export class LoneShift {
  private readonly night: Night;
  private readonly guard: LoneGuard;
  private readonly mishaps: Mishaps;
  private readonly judge: Judge;
  /** Test alarms that the control centre has answered. */
  private answeredTests = 0;

  constructor(seed: number, server: DevServer, api: string) {
    this.night = new Night(seed, server, api);
    this.guard = new LoneGuard(this.night);
    this.mishaps = new Mishaps(this.night);
    this.judge = new Judge(this.night);
  }

  async run(): Promise<void> {
    const { night, guard } = this;
    await guard.open();
    await guard.goOnDuty();
    while (clock.now() < night.begin + SHIFT_MS) {
      night.noteReach();
      await this.mishaps.happen();
      if (night.mood !== 'unconscious') await guard.act();
      this.controlCentre();
      // Noted again after all that may have changed it, since this is the state in which the next
      // ten seconds pass.
      night.noteReach();
      await clock.pass(MOMENT_MS);
      this.judge.compare();
    }
    night.end();
  }

  private controlCentre(): void {
    const { night } = this;
    const { company } = night.server;
    const tests = company.alarms.filter(({ kind }) => kind === 'test').length;
    const isTested = tests > this.answeredTests && night.chance(6);
    if (!isTested && !(night.isSirenOn && night.chance(12))) return;
    // One confirmation settles all tests so far, even if it was meant for the siren: with two
    // tests and one answered, the count goes to two.
    this.answeredTests = tests;
    night.server.raiseEvent('alarm:confirmed', undefined, night.guard.username);
    night.tell(`the control centre confirms${isTested ? ' the test' : ''}`);
  }
}
