/** Of an ISO text; without an offset it is the phone's time. */
export function unixSeconds(date?: string): number | undefined {
  return date ? Math.floor(Date.parse(date) / 1000) : undefined;
}
