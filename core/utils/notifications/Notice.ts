/** A notification as the wrappers of the phone take it. */
export interface Notice {
  text?: string;
  color?: string;
  timeout?: number;
  priority: number;
}
