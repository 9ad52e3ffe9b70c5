import { clock } from 'phone/testing/clock';
import { ShiftApp } from 'tests/randomShifts/ShiftApp';
import { TestPhone } from 'tests/queue/TestPhone';

/** What a guard reads in passing. */
export interface Message {
  key: string;
  /** Of what it is about. */
  name?: string;
  at: number;
  user: string;
  /** That he is on. */
  walk?: Walk;
}

export interface Walk {
  /** When it began. */
  began: number;
}

/** One of the phones that the guards of a site share. Only one of them is in use at a time. */
export class ShiftPhone extends TestPhone {
  declare app: ShiftApp;
  readonly messages: Message[] = [];
  /** When its app ended, for whatever reason. */
  readonly kills: number[] = [];
  private records: [string, string][] = [];

  protected override start(): ShiftApp {
    this.connect();
    return new ShiftApp(this);
  }

  override kill(): void {
    super.kill();
    clock.forgetTimers();
  }

  override restart(): ShiftApp {
    this.kill();
    return super.restart() as ShiftApp;
  }

  /** In the drawer Android ends the app sooner or later. */
  putDown(): void {
    this.kill();
    this.records = Object.entries(localStorage) as [string, string][];
    localStorage.clear();
  }

  pickUp(): void {
    localStorage.clear();
    for (const [key, value] of this.records) localStorage.setItem(key, value);
    this.restart();
  }
}
