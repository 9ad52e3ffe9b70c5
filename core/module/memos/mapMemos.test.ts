/*
 * Feeds single records through the mapping and checks the memo that comes out. A helper completes
 * each partial record and wraps it in a page with fixed users and groups, so a test names just the
 * fields it is about.
 */
import { mapMemos } from 'core/module/memos/mapMemos';
import type { MemoRecord } from 'core/module/memos/MemoRecord';
import { useLanguage } from 'core/utils/translation/translate';

const users = { 102: { firstName: 'Katrin', lastName: 'Vogel' } };
/**
 * Group 12 names a parent that is not in the list, and 13 names none. Both have to appear under
 * their own name.
 */
const groups = {
  1: { id: 1, type: 'client', name: 'Fuldawacht' },
  10: { id: 10, type: 'customer', name: 'Hasselbach', parent_group_id: 1 },
  11: { id: 11, type: 'zone', name: 'Lager', parent_group_id: 10 },
  12: { id: 12, type: 'buildings', name: 'Halle', parent_group_id: 99 },
  13: { id: 13, type: 'zone', name: 'Hof' },
};
const map = (record: Partial<MemoRecord>) => {
  const memo = { id: 7, version_id: 71, title: 'Gate', message: '<p>Closed</p>', ...record };
  // The null in front must be dropped, or the first memo would not be the record.
  return mapMemos({ memos: [null, memo], entities: { users, groups } }).memos[0];
};

describe('A memo of the server', () => {
  // "To all" is a translated text and depends on the language.
  beforeAll(() => useLanguage('en_us'));

  it('names its author and whom it concerns', () => {
    // Group 404 is unknown and leaves no gap: six ids give five names.
    const memo = map({ author: 102, references: { groups: [1, 10, 404, 11, 12, 13] } });
    expect(memo.author).toBe('Vogel, K.');
    expect(memo.parents).toEqual(['To all', 'Hasselbach', 'Hasselbach - Lager', 'Halle', 'Hof']);
    // An unknown author is shown by his id.
    expect(map({ author: 404 })).toMatchObject({ author: '404', parents: [] });
  });

  it.each<[string, Partial<MemoRecord>, object]>([
    ['unread', {}, { isRelevant: true, needsConfirmation: false, commentsAllowed: true, newComments: 0 }],
    ['read', { meta: { user: { opened: '2025-03-12T11:00:00Z', confirmed: null } } }, { isRelevant: false }],
    [
      'read and to be confirmed',
      { requires_confirmation: true, meta: { user: { opened: '2025-03-12T11:00:00Z' } } },
      { isRelevant: true, needsConfirmation: true },
    ],
    ['closed for comments', { comments_allowed: false }, { commentsAllowed: false }],
    [
      'commented on',
      {
        activity: [
          { type: 'comment', amount: 3 },
          { type: 'file', amount: 1 },
        ],
      },
      { newComments: 3, activity: { opened: undefined } },
    ],
  ])('is %s', (_state, record, expected) => {
    // Compares the listed properties alone; the others may have any value.
    expect(map(record)).toMatchObject(expected);
  });
});
