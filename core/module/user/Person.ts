import type { User } from 'core/module/user/User';

/** Somebody as other records name him. */
export type Person = Pick<User, 'id' | 'firstName' | 'lastName' | 'username'>;

/** For what is stored: a user holds much more, the one of the session even his work time. */
export function personOf({ id, firstName, lastName, username }: Person): Person {
  return { id, firstName, lastName, username };
}
