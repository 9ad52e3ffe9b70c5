/** What listens for one kind of checkpoint. */
export interface Scanner<Options = void> {
  startListening(options: Options): unknown;
  stopListening(): unknown;
}
