import type { DevServer } from 'server/DevServer';

const MINUTE = 60_000;

/**
 * The server's own watch over lone workers: it speaks also when the phone can't any more. It counts from the login and
 * from each sign of life, and ends with the logout.
 */
export class TimeAlarms {
  constructor(private readonly server: DevServer) {}

  /** `at` is when the guard gave the sign. */
  noteActivity(userId: number, at: number): void {
    this.check(userId);
    const { lastActivity } = this.server.company;
    if (this.durationOf(userId)) lastActivity[userId] = Math.max(at, lastActivity[userId] ?? 0);
  }

  end(userId: number): void {
    this.check(userId);
    delete this.server.company.lastActivity[userId];
  }

  checkAll(): void {
    for (const userId of Object.keys(this.server.company.lastActivity)) this.check(Number(userId));
  }

  private check(userId: number): void {
    const { company } = this.server;
    const deadline = company.lastActivity[userId] + (this.durationOf(userId) ?? Infinity);
    if (!(this.server.now() > deadline)) return;
    delete company.lastActivity[userId];
    company.alarms.push({ id: company.createId(), userId, time: new Date(deadline).toISOString(), kind: 'time' });
  }

  private durationOf(userId: number): number | undefined {
    const minutes = this.server.company.settingsOf(userId).alarmprofile?.timeAlarmDuration;
    return minutes && minutes * MINUTE;
  }
}
