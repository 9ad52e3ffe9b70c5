/** Makes the class of one kind of failure; the name is text because the production build renames all classes. */
export function errorKind(name: string) {
  class Kind extends Error {}
  // On the prototype, so that the call stack begins with it as well.
  Kind.prototype.name = name;
  return Kind;
}

export type ErrorKind = ReturnType<typeof errorKind>;
