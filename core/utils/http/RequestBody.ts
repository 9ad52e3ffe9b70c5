/** What is sent as JSON, or as the fields of a form when there is a file. */
export interface RequestBody {
  /** How long ago it happened, so that the clock of the phone does not matter. */
  timeOffset?: number;
  /** Path of a file on the phone: makes the request an upload. */
  file?: unknown;
  [field: string]: unknown;
}
