export interface LoginOptions {
  /** Ends the login when it resolves. With one the login runs in the background: without display, and leading nowhere. */
  canceller?: PromiseLike<unknown>;
  /** Also tell of failures that are not the user's, such as a missing connection. */
  showConnectionProblems?: boolean;
  /** Then offer to try again, or to work without a login. */
  offerOfflineMode?: boolean;
  /** Lead to the login screen before telling that the server refuses the user. */
  redirectToLoginView?: boolean;
}
