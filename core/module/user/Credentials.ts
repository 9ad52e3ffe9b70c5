/** Name and password as typed, or only the id of the identity card that was held to the phone. */
export interface Credentials {
  username?: string;
  password?: string;
  tagId?: string;
}
