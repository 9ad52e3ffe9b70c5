/** A small record that outlives the app. A sub-path such as `config.api` names a value inside it. */
export interface IStorage {
  unset(path?: string): void;
  get(path?: string): unknown;
  set(value: unknown, path?: string): void;
}
