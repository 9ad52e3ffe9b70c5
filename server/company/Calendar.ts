/** Dates around the day on which the server was started, as the ISO texts that the API speaks. */
export class Calendar {
  constructor(private readonly now: number) {}

  /** The given time of day, some days from today; hours above 23 reach into the next day. */
  at(days: number, hours: number, minutes = 0): string {
    const date = new Date(this.now);
    date.setDate(date.getDate() + days);
    date.setHours(hours, minutes, 0, 0);
    return date.toISOString();
  }

  ago(minutes: number): string {
    return new Date(this.now - minutes * 60_000).toISOString();
  }
}
