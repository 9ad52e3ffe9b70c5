import { ShiftApp } from 'tests/randomShifts/ShiftApp';
import { TestPhone } from 'tests/queue/TestPhone';

/** One of the phones that the guards of a site share. Only one of them is in use at a time. */
export class ShiftPhone extends TestPhone {
  declare app: ShiftApp;
  private records: [string, string][] = [];

  protected override start(): ShiftApp {
    this.connect();
    return new ShiftApp(this);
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
