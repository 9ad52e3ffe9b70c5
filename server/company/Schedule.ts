/** A task comes due again and again, counted from midnight. */
export interface Schedule {
  everyMinutes: number;
  /** So long it can be done. */
  openMinutes: number;
  amount: number;
  /** So long before each window guards are reminded of it. */
  remindMinutes?: number;
}
