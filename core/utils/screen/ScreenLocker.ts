import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { tellUntilAnswered } from 'core/utils/plugin/untilAnswered';

interface Locker {
  lock(ok: Success, err: Failure): void;
  unlock(ok: Success, err: Failure): void;
}

/** Wakes and unlocks the phone's screen, and gives it back (Android). */
@Injectable({ providedIn: 'root' })
export class ScreenLocker extends PluginManager<Locker> {
  private readonly log = inject(Log);
  /** Counts the unlocks: whoever unlocked last owns the screen. */
  private ticket = 0;

  constructor() {
    super({ PLUGIN_PATH: 'screenLocker', PLUGIN_NAME: 'ScreenLocker', androidOnly: true });
  }

  lock(): Promise<void> {
    this.log.file.quiet('Locking screen');
    const { ticket } = this;
    return tellUntilAnswered(
      () => this.ask('lock'),
      () => ticket === this.ticket,
    );
  }

  /** Resolves to the function that locks the screen again, unless somebody else has unlocked it since. */
  async unlock(): Promise<() => Promise<void>> {
    this.log.file.quiet('Unlocking screen');
    this.ticket++;
    await this.ask('unlock').catch((error: unknown) => {
      if (error !== NO_ANSWER) throw error; // without an answer the screen may be on all the same
    });
    const ticket = this.ticket;
    return async () => {
      if (ticket !== this.ticket) throw 'ScreenLocker - Can not lock, owner changed';
      await this.lock();
    };
  }
}
