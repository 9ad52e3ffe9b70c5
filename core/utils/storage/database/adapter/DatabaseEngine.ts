export type Value = string | number | null;

/** One row: its values by column name. */
export type Row = Record<string, Value>;

/** What runs the statements of one open database: the phone, or an engine inside the page. */
export interface DatabaseEngine {
  run(statement: string, values: readonly Value[]): Promise<Row[]>;
  close(): Promise<void>;
}
