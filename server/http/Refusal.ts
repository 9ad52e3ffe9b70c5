/** What the server says no with: its name, as the app reads it, and sometimes a note. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  constructor(
    readonly code: string,
    readonly additional?: unknown,
  ) {
    super(code);
  }
}
