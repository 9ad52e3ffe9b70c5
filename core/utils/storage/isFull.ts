/** Whether a database has failed for want of room. Each phone has its own words for that. */
export function isFull(error: unknown): boolean {
  return /full|quota/i.test((error as Partial<Error> | undefined)?.message ?? String(error));
}
