/*
 * Compares hashes with each other and not with fixed texts, so another algorithm would pass too,
 * as long as equal content gives equal hashes and a change that counts gives a different one.
 */
import { Hash } from 'core/utils/Hash';

describe('The hash of a value', () => {
  const hash = new Hash();
  const keys = ['message', 'type.id', 'checkpoint.id'];
  const incident = { message: 'Door open', type: { id: 3, name: 'Damage' }, amount: 1 };

  it('is the same for the same content, whatever the order of its keys', () => {
    expect(hash.get({ b: { d: 1, c: 2 }, a: [1, 2] })).toBe(hash.get({ a: [1, 2], b: { c: 2, d: 1 } }));
    expect(hash.get([1, 2])).not.toBe(hash.get([2, 1]));
  });

  it('changes with the keys that count, and with no other', () => {
    const before = hash.get(incident, keys);
    // Neither `amount` nor `type.name` is among the keys; of `type` only the `id` is picked.
    expect(hash.get({ ...incident, amount: 2, type: { id: 3, name: 'Other' } }, keys)).toBe(before);
    expect(hash.get({ ...incident, type: { id: 4 } }, keys)).not.toBe(before);
    expect(hash.get({ ...incident, message: 'Door opem' }, keys)).not.toBe(before);
  });
});
