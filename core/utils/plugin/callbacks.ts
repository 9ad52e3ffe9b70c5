/** The call-backs that most facilities of the phone take. */
export type Success<Answer = void> = (answer: Answer) => void;
export type Failure = (error: unknown) => void;
