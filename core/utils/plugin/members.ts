type Callable = (...args: never[]) => unknown;
type ArgumentsOf<Found> = Found extends (...args: infer Args) => unknown ? Args : never;

/** The dotted paths of all members of a facility: `'start' | 'Map.getMap' | …`. */
export type MemberPath<Facility> = {
  [Name in keyof Facility & string]: NonNullable<Facility[Name]> extends Callable
    ? Name
    : NonNullable<Facility[Name]> extends object
      ? Name | `${Name}.${MemberPath<NonNullable<Facility[Name]>>}`
      : Name;
}[keyof Facility & string];

/** The member at a dotted path. */
export type Member<Facility, Path extends string> = Path extends keyof Facility
  ? NonNullable<Facility[Path]>
  : Path extends `${infer Name}.${infer Rest}`
    ? Name extends keyof Facility
      ? Member<NonNullable<Facility[Name]>, Rest>
      : never
    : never;

/** A member as a wrapper gets it: a missing function can be called all the same, and then answers nothing. */
export type SafeMember<Found> = Found extends (...args: infer Args) => infer Result
  ? (...args: Args) => Result | undefined
  : Found;

/** The arguments of a member before its success and its failure callback. */
export type OwnArguments<Found> = ArgumentsOf<Found> extends [...infer Own, Callable, Callable] ? Own : never;

/** What a member hands to its success callback. */
export type Answer<Found> =
  ArgumentsOf<Found> extends [...unknown[], infer Success extends Callable, Callable]
    ? Parameters<Success> extends [infer Value, ...unknown[]]
      ? Value
      : void
    : never;
