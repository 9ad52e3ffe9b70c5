/*
 * Runs the DAO together with the session storage, with the current site replaced by a stub and,
 * for the branch, the server call by a prepared reply. The first group passes sites in and reads
 * back what was stored under their ids. The second loads the tree of the branch, where short
 * entries for keys meet the full records. Some checks use `toBe`, because lists and storage share
 * the same objects and later changes are made in place.
 */
import { TestBed } from '@angular/core/testing';
import { Key } from 'core/module/scannable/key/Key';
import { KeyBroker } from 'core/module/scannable/key/KeyBroker';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord, KeyTree } from 'core/module/scannable/key/KeyRecord';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import { KeySessionStorage } from 'core/module/scannable/key/KeySessionStorage';
import { Zone } from 'core/module/zone/Zone';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/**
 * The stub for `CURRENT_ZONE` reads this at each call, so a test can switch sites midway.
 */
let currentZone: Pick<Zone, 'id'> | undefined;

const key = (id: number): KeyRecord => ({ id, type: 'key', name: `Key ${id}`, deliverable_to_everyone: true });
const zone = (id: number, tracked: boolean) =>
  new Zone({
    id,
    name: 'Warehouse',
    keys: [{ ...key(1), type: 'keyring', children: [key(2)] }, key(3)],
    caseLocationTrack: { key: tracked },
  });

beforeEach(() => {
  currentZone = undefined;
  const current = { getCurrent: () => currentZone, update: () => Promise.resolve() };
  TestBed.configureTestingModule({ providers: [...testStorage(), { provide: CURRENT_ZONE, useValue: current }] });
});

describe('The keys of a site', () => {
  it('are kept by site, as the site itself has them', () => {
    const storage = service(KeySessionStorage);
    const warehouse = zone(11, false);
    service(KeyDAO).mapKeysOfZone(warehouse);
    // On this second pass the server's field is already emptied, so `transferable` must survive as
    // it was set the first time.
    service(KeyDAO).mapKeysOfZone(warehouse); // It was opened once more.
    service(KeyDAO).mapKeysOfZone(zone(12, false));
    const stored = storage.getZoneKeys(11)!;
    expect(stored.keys).toBe(warehouse.keys);
    expect(stored.client).toEqual({ id: 11, type: 'building', name: 'Warehouse', children: warehouse.keys });
    const parent = { id: 11, type: 'building', name: 'Warehouse' };
    // `toEqual` ignores fields that are undefined, so the emptied `deliverable_to_everyone` needs
    // no mention here.
    expect(stored.keys[1]).toEqual({ id: 3, type: 'key', name: 'Key 3', transferable: true, parent });
    expect(stored.keys[0].children![0].parent).toEqual({ id: 1, type: 'keyring', name: 'Key 1' });
    expect(Object.keys(storage.getZoneKeys()!)).toEqual(['11', '12']);
    expect(storage.getZoneKeys(13)).toBeUndefined();
  });

  it('ask for the position at every hand-over where the site wants it, also those on a ring', () => {
    const warehouse = zone(11, true);
    service(KeyDAO).mapKeysOfZone(warehouse);
    const [ring, single] = warehouse.keys;
    expect([ring, ring.children![0], single].every(({ trackLocation }) => trackLocation)).toBe(true);
  });

  it('are stored again after a change, else those of the branch', async () => {
    const storage = service(KeySessionStorage);
    service(KeyDAO).mapKeysOfZone(zone(11, false));
    void storage.setKeys({ keys: [key(3)] });
    // Spied on only now, so the writes of the set-up don't count. The three calls have no site,
    // then site 12 without stored keys, then site 11: the first two fall back to the branch.
    const set = vi.spyOn(storage, 'set');
    await storage.updateKeys();
    currentZone = { id: 12 };
    await storage.updateKeys();
    currentZone = { id: 11 };
    await storage.updateKeys();
    expect(set.mock.calls.map(([, path]) => path)).toEqual(['group', 'group', 'zone.11']);
    expect(storage.getZoneKeys(12)).toBeUndefined();
  });

  it('become scannables without what only the list needs', () => {
    const record = { ...key(2), classifier: '04AB', children: [key(3)] };
    expect(new Key(record)).toMatchObject({ id: 2, classifier: '04AB' });
    expect(new Key(record)).not.toHaveProperty('children');
    expect(new KeyRing(record).children).toEqual([key(3)]);
  });

  it('are found by their tags, also on a ring, without a connection', () => {
    const warehouse = zone(11, false);
    warehouse.keys[0].children![0].identifier = '04K2';
    service(KeyDAO).mapKeysOfZone(warehouse);
    expect(service(KeyDAO).findKeyByTagId('04K2')?.name).toBe('Key 2');
    expect(service(KeyDAO).findKeyByTagId('04k2')).toBeUndefined();
  });
});

describe('The keys of the branch', () => {
  // The buildings hold just the id and type of their keys; the full records come separately in
  // `keys`.
  const building = (id: number, keyIds: number[], caseWithGPS = false) => ({
    id,
    type: 'building',
    caseWithGPS,
    children: keyIds.map((keyId) => ({ id: keyId, type: keyId === 1 ? 'keyring' : 'key' })),
  });
  let reply: unknown;
  const load = (reload = true) => service(KeyDAO).getKeyTree(reload);

  beforeEach(() => {
    const customer = { id: 5, type: 'customer', children: [building(11, [1, 99], true), building(12, [3])] };
    reply = {
      client: { id: 0, type: 'company', children: [{ id: 1, type: 'branch', children: [customer] }, { id: 2 }] },
      keys: [{ ...key(1), type: 'keyring', children: [{ ...key(2), identifier: '04K2' }] }, key(3)],
    };
    // `reply` is read at each call, so a test can change the answer between two loads.
    vi.spyOn(service(KeyBroker), 'getKeyTree').mockImplementation(() => Promise.resolve(reply as KeyTree));
  });

  it('stand in the tree with all that is known of them, and keep what their building asks for', async () => {
    const { client, keys } = (await load())!;
    expect(client!.type).toBe('branch');
    const [warehouse, hall] = client!.children![0].children!;
    // The short entry was replaced by the record itself, not by a copy, so a change in one place
    // shows in both.
    expect(warehouse.children![0]).toBe(keys[0]);
    expect(warehouse.children![1]).toMatchObject({ id: 99 }); // named in the tree, and nowhere else
    expect(hall.children![0]).toMatchObject({ id: 3, transferable: true, parent: { id: 12 } });
    // Of the two buildings only 11 has `caseWithGPS`; it reaches ring 1 and key 2 on it, while key
    // 3 in building 12 stays without.
    expect([keys[0], keys[0].children![0], keys[1]].map((one) => !!one.trackLocation)).toEqual([true, true, false]);
  });

  it('are loaded once, or when somebody asks; an answer without them changes nothing', async () => {
    const tree = await load(false);
    reply = null;
    expect(await load(false)).toBe(tree);
    // A forced load with an empty reply gives `undefined`, yet the stored tree stays.
    expect(await load()).toBeUndefined();
    expect(service(KeySessionStorage).getKeys()).toBe(tree);
  });

  it('change wherever they stand', async () => {
    await load();
    const sites = [zone(11, false), zone(12, false)];
    for (const site of sites) service(KeyDAO).mapKeysOfZone(site);
    // Key 2 as it stands in the branch and in both sites: three separate records, looked up anew
    // at each call.
    const copies = () => [service(KeySessionStorage).getKeys()!, ...sites].map(({ keys }) => keys[0].children![0]);
    // Without the field `identifier` the tags are left alone: of the three records, only the
    // branch's had one.
    service(KeyDAO).updateKey({ id: 2, user: { id: 7 } });
    expect(copies().map(({ user, identifier }) => [user?.id, identifier])).toEqual([
      [7, '04K2'],
      [7, undefined],
      [7, undefined],
    ]);
    // Here the field is present, so its null is written to all three.
    service(KeyDAO).updateKey({ id: 2, user: {}, identifier: null });
    expect(copies().map(({ user, identifier }) => [user, identifier])).toEqual([1, 2, 3].map(() => [{}, null]));
  });
});
