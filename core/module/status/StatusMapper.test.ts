/*
 * Checks which server words are understood: exact upper-case names, aliases such as DUE and
 * labelled records. Lower case, names inherited from Object and empty input give undefined.
 */
import { RawStatus, StatusMapper } from 'core/module/status/StatusMapper';

describe('a status from the server', () => {
  it.each<[RawStatus, string | undefined]>([
    ['DUE', 'not_started'],
    ['DONE', 'finished'],
    ['ACCEPTED', 'approved'],
    ['WAITING_FOR_APPROVAL', 'waiting_for_approval'],
    [{ label: 'REJECTED' }, 'rejected'],
    ['pending', undefined],
    ['toString', undefined],
    [{}, undefined],
    [null, undefined],
  ])('%j is %s', (raw, status) => {
    expect(new StatusMapper().map(raw)).toBe(status);
  });
});
