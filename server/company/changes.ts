/** One entry of a history. */
export interface Change {
  id: number;
  userId: number;
  change_at: string;
  changes: { attribute: string; prev?: unknown; new?: unknown }[];
}
