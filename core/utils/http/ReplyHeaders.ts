/** Gives one header by its name in any case, or without a name all of them by lower-case name. */
export interface ReplyHeaders {
  (name: string): string | null;
  (): Record<string, string>;
}
