/** Who has a key. Without an `id` it is free. */
export interface KeyHolder {
  id?: number;
  firstName?: string;
  lastName?: string;
  /** Since when, in UTC: "2024-05-06T22:10:00". */
  date?: string;
  notes?: string;
}

/** What a key hangs on, or belongs to. */
export type KeyParent = Partial<Pick<KeyRecord, 'id' | 'name' | 'keyNumber'>> & { type?: string };

/** A key or key ring of the server. The app keeps it as it is and changes it in place. */
export interface KeyRecord {
  id: number;
  type: 'key' | 'keyring';
  name?: string;
  keyNumber?: string;
  description?: string;
  /** The id of its tag. */
  identifier?: string | null;
  user?: KeyHolder;
  /** The server's name for `transferable`; the keys on a ring keep it. */
  deliverable_to_everyone?: boolean;
  /** It may be handed to a person outside of the company. */
  transferable?: boolean;
  /** Set by the app: its hand-overs are sent with the position. */
  trackLocation?: boolean;
  /** The keys on a ring. */
  children?: KeyRecord[] | null;
  /** Set by the app. */
  parent?: KeyParent;
}

/** A customer, a building, a key: a step in the tree that leads to the keys. */
export interface KeyNode {
  id: number;
  type: string;
  name?: string;
  children?: (KeyNode | KeyRecord)[] | null;
  caseWithGPS?: boolean;
}

/** The keys of a branch or of a site. */
export interface KeyTree {
  client?: KeyNode;
  keys: KeyRecord[];
}
