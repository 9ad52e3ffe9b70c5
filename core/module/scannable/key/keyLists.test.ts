/*
 * Checks the lists a guard sees, all built from one tree: the keys below their customers, his own
 * keys, and both with a search. `names` reduces the items to nested names, so that order and
 * nesting are compared together. User 101 holds Cellar, which hangs on another's ring, and the Day
 * ring, whose key Bar somebody else has.
 */
import { allKeys, type KeyItem, ownKeys } from 'core/module/scannable/key/keyLists';
import type { KeyNode, KeyRecord } from 'core/module/scannable/key/KeyRecord';

const ME = 101;
const key = (id: number, name: string, more: Partial<KeyRecord> = {}): KeyRecord => ({
  id,
  type: 'key',
  name,
  ...more,
});
const held = (id: number) => ({ user: { id, lastName: `User ${id}` } });

/** The names, as a guard sees them when all is unfolded. */
const names = (items: KeyItem[]): unknown[] =>
  items.map(({ name, tree }) => (tree.length ? [name, names(tree)] : name));

const client = (): KeyNode => ({
  id: 1,
  type: 'branch',
  children: [
    {
      id: 10,
      type: 'customer',
      name: 'Abel',
      children: [{ id: 11, type: 'building', name: 'Empty hall', children: [] }],
    },
    {
      id: 20,
      type: 'customer',
      name: 'Torhaus AG',
      children: [
        {
          id: 21,
          type: 'building',
          name: 'Office',
          children: [
            key(1, 'Night ring', {
              type: 'keyring',
              ...held(102),
              children: [key(2, 'Cellar', held(ME)), key(3, 'Attic', { keyNumber: 'TOR-7' })],
            }),
            key(4, 'Zeppelin', held(102)),
            key(5, 'Back door'),
            key(6, 'Day ring', {
              type: 'keyring',
              ...held(ME),
              children: [key(7, 'Garage'), key(8, 'Bar', held(102))],
            }),
          ],
        },
      ],
    },
  ],
});
const tree = { client: client(), keys: [] };

it('All keys stand below their customers, keys before rings and first what somebody has', () => {
  const nightRing = ['Night ring', ['Cellar', 'Attic']];
  const dayRing = ['Day ring', ['Bar', 'Garage']];
  // Abel is missing, since its only building is empty. Zeppelin comes before Back door because it
  // has a holder, and the rings follow the single keys.
  expect(names(allKeys(tree))).toEqual([['Torhaus AG', [['Office', ['Zeppelin', 'Back door', dayRing, nightRing]]]]]);
  expect(allKeys(tree)[0].tree[0].tree[0]).toMatchObject({ thirdRow: 'User 102' });
});

it("A guard has his own rings with all their keys, and of another's ring only his key", () => {
  // Collecting stops at a ring of his, so Bar comes along below it although user 102 has it.
  expect(names(ownKeys(tree, ME))).toEqual(['Cellar', ['Day ring', ['Bar', 'Garage']]]);
});

// "tor" hits Attic by its number TOR-7 and not the customer Torhaus AG, as only keys and rings are
// compared. Cellar answers to "RING" because it hangs on the Night ring.
it.each([
  { search: 'tor', all: [['Torhaus AG', [['Office', [['Night ring', ['Attic']]]]]]], own: [] },
  {
    search: 'RING',
    all: [
      [
        'Torhaus AG',
        [
          [
            'Office',
            [
              ['Day ring', ['Bar', 'Garage']],
              ['Night ring', ['Cellar', 'Attic']],
            ],
          ],
        ],
      ],
    ],
    own: ['Cellar', ['Day ring', ['Bar', 'Garage']]],
  },
  { search: ' door', all: [['Torhaus AG', [['Office', ['Back door']]]]], own: [] },
  { search: 'Torhaus', all: [], own: [] },
])('A search for "$search" finds keys by name and number, with all above and below them', ({ search, all, own }) => {
  expect([names(allKeys(tree, search)), names(ownKeys(tree, ME, search))]).toEqual([all, own]);
  // The lists are sorted in filtered copies, so the children in the tree keep their order.
  expect(tree.client).toEqual(client()); // and leaves no mark behind
});

it('A search for blanks is none', () => {
  expect(names(allKeys(tree, '  '))).toEqual(names(allKeys(tree)));
});
