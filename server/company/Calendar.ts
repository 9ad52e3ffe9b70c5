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

  /** A whole day: its midnight as it reads on the wall. */
  midnight(days: number): string {
    const date = new Date(this.now);
    const noon = Date.UTC(date.getFullYear(), date.getMonth(), date.getDate() + days, 12);
    return `${new Date(noon).toISOString().slice(0, 10)}T00:00:00`;
  }

  ago(minutes: number): string {
    return new Date(this.now - minutes * 60_000).toISOString();
  }
}
