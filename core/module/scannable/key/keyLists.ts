import type { KeyNode, KeyRecord, KeyTree } from 'core/module/scannable/key/KeyRecord';
import { compareKeys, isKey } from 'core/module/scannable/key/keyTree';
import { KEY_ICONS } from 'core/module/scannable/key/ui/keyIcons';
import type { TreeItem } from 'core/module/scannable/key/ui/treeList/TreeItem';
import { ScannableType } from 'core/module/scannable/ScannableType';
import * as _ from 'core/utils/_';
import { userName } from 'core/utils/filters/UserNamePipe';

type Node = KeyNode | KeyRecord;
export type KeyItem = TreeItem<Node>;

/** The order of different kinds in one list. */
const KINDS: string[] = [ScannableType.KEY, ScannableType.KEY_RING, 'customer', 'building'];

/** What a search has found; without a search everything. */
type Found = ReadonlySet<Node> | undefined;

/** Everything below the branch that leads to a key. */
export function allKeys({ client }: KeyTree, search = ''): KeyItem[] {
  return client ? itemsBelow(client, find(client, search)) : [];
}

/** What the user has, wherever it hangs: a ring of his with all its keys, of another's ring only his own. */
export function ownKeys({ client }: KeyTree, userId: number, search = ''): KeyItem[] {
  if (!client) return [];
  const own = new Map<number, KeyRecord>();
  const collect = (node: Node) => {
    if (!isKey(node) || node.user?.id !== userId) node.children?.forEach(collect);
    else if (!own.has(node.id)) own.set(node.id, node);
  };
  collect(client);
  return itemsOf([...own.values()], find(client, search));
}

function itemsBelow({ children }: Node, found: Found): KeyItem[] {
  return itemsOf(children ?? [], found);
}

function itemsOf(nodes: readonly Node[], found: Found): KeyItem[] {
  const kind = ({ type }: Node) => KINDS.indexOf(type);
  return nodes
    .filter((node) => !found || found.has(node))
    .sort((a, b) => kind(a) - kind(b) || compareKeys(a, b))
    .map((node) => toItem(node, itemsBelow(node, found)))
    .filter(({ raw, tree }) => isKey(raw) || tree.length);
}

function toItem(node: Node, tree: KeyItem[]): KeyItem {
  const item = { id: `${node.type} ${node.id}`, name: node.name ?? '', icon: KEY_ICONS[node.type], tree, raw: node };
  if (!isKey(node)) return item;
  const holder = node.user?.id === undefined ? undefined : userName(node.user);
  const details = node.type === ScannableType.KEY_RING;
  return Object.assign(item, { details, secondRow: node.keyNumber, thirdRow: holder, thirdRowIcon: 'person-outline' });
}

/** Keys and rings with the text in their name or number, and all that stands above and below them. */
function find(client: Node, search: string): Found {
  if (!search.trim()) return undefined;
  const found = new Set<Node>();
  const visit = (node: Node, isBelowMatch: boolean): boolean => {
    const isMatch = isBelowMatch || (isKey(node) && matches(node, search));
    // Each of them is visited, also after the first match.
    const isAboveMatch = (node.children ?? []).filter((child) => visit(child, isMatch)).length > 0;
    if (isMatch || isAboveMatch) found.add(node);
    return isMatch || isAboveMatch;
  };
  visit(client, false);
  return found;
}

function matches({ name, keyNumber }: KeyRecord, search: string): boolean {
  return [name, keyNumber].some((text) => _.containsString(text, search, true));
}
