/** What the page asks of the thread that runs SQLite. */
export type Order =
  | { kind: 'open'; database: string }
  | { kind: 'run'; database: string; sql: string; values: SqlValue[] }
  | { kind: 'close'; database: string }
  | { kind: 'delete'; database?: string }
  | { kind: 'fill'; isFull: boolean };

export type SqlValue = string | number | null;
export type Row = Record<string, unknown>;

/**
 * After a statement that only reads, rowsAffected is 0 and insertId is missing.
 */
export interface Outcome {
  rows: Row[];
  rowsAffected: number;
  insertId?: number;
}

/**
 * The id repeats that of the order. An error decides: with one present, the outcome is ignored.
 */
export interface Reply {
  id: number;
  outcome?: Outcome;
  error?: { message: string };
}
