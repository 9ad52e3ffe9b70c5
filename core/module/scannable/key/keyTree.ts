import type { KeyNode, KeyParent, KeyRecord, KeyTree } from 'core/module/scannable/key/KeyRecord';
import { ScannableType } from 'core/module/scannable/ScannableType';

const KEY_TYPES: string[] = [ScannableType.KEY, ScannableType.KEY_RING];

/** Otherwise it is a customer, a building or what else leads to keys. */
export function isKey(node: KeyNode | KeyRecord): node is KeyRecord {
  return KEY_TYPES.includes(node.type);
}

/** All keys and key rings of a tree, first as they stand in it. */
export function keysIn({ client, keys }: KeyTree): Set<KeyRecord> {
  const found = new Set<KeyRecord>();
  const walk = (nodes: readonly (KeyNode | KeyRecord)[] | null | undefined) => {
    for (const node of nodes ?? []) {
      if (isKey(node)) found.add(node);
      walk(node.children);
    }
  };
  walk(client ? [client] : []);
  walk(keys);
  return found;
}

/** The hand-overs of a key, and of all keys on a ring, are sent with the position. */
export function trackLocation(key: KeyRecord): void {
  for (const one of [key, ...(key.children ?? [])]) one.trackLocation = true;
}

/**
 * In the server's tree a key is only named: its record takes the place. Gives the ids of the keys without one.
 * What is asked of a building or customer holds for all keys below.
 */
export function placeKeys(node: KeyNode, records: ReadonlyMap<number, KeyRecord>, isTracked = false): number[] {
  const missing: number[] = [];
  const areTracked = isTracked || !!node.caseWithGPS;
  node.children = node.children?.map((child) => {
    if (!isKey(child)) {
      missing.push(...placeKeys(child, records, areTracked));
      return child;
    }
    const record = records.get(child.id);
    if (!record) missing.push(child.id);
    else if (areTracked || (child as KeyNode).caseWithGPS) trackLocation(record);
    return record ?? child;
  });
  return missing;
}

/** So that a key can tell on which ring it hangs. */
export function nameParents(node: KeyNode | KeyRecord): void {
  if (!node.children?.length) return;
  const { id, type, name, keyNumber } = node as KeyRecord;
  const parent: KeyParent = { id, type, name, ...(keyNumber && { keyNumber }) };
  for (const child of node.children) {
    if (isKey(child)) child.parent = parent;
    nameParents(child);
  }
}

/** What somebody has comes first. */
export function compareKeys(a: KeyNode | KeyRecord, b: KeyNode | KeyRecord): number {
  return Number(isHeld(b)) - Number(isHeld(a)) || (a.name ?? '').localeCompare(b.name ?? '');
}

function isHeld(node: KeyNode | KeyRecord): boolean {
  return isKey(node) && node.user?.id !== undefined;
}
