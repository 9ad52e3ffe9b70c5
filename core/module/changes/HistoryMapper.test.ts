/*
 * Checks the way of a change from the server's record to the text on the screen, through
 * `HistoryMapper`, `attributeLabel` and `shownValue` together. Each row gives an attribute, its
 * raw values before and after, and the expected line.
 */
import { TestBed } from '@angular/core/testing';
import { HistoryMapper } from 'core/module/changes/HistoryMapper';
import { attributeLabel, shownValue } from 'core/module/changes/ui/shownValue';
import { useLanguage } from 'core/utils/translation/translate';

// Missing values read as "---", yet a duration of 0 stays "0". An attribute without a label, such
// as "colour", still shows its values.
it.each([
  ['status', 'DONE', 'ACCEPTED', 'STATUS: Completed, Approved'],
  ['status', { label: 'STARTED' }, 'OTHER', 'STATUS: In progress, ---'],
  ['group', null, [{ name: 'North' }, { name: 'South' }], 'ASSIGNMENT: ---, North, South'],
  ['user', undefined, { firstName: 'Anna', lastName: 'Berg' }, 'EDITOR: ---, Berg, Anna'],
  ['file', { filename: 'plan.pdf' }, {}, 'FILE: plan.pdf, ---'],
  ['duration_days', 0, 3, 'ABSENCE_SUMMARY: 0, 3'],
  ['created', '2024-05-06T08:00:00', '', 'STARTS_AT: 06.05.2024, 08:00, ---'],
  ['colour', 'red', true, 'undefined: red, true'],
])('A change of "%s" reads as a person would tell it', (attribute, prev, after, text) => {
  // Set before any text is built, since the expected labels and the date format are those of this
  // language.
  useLanguage('en_us');
  const [{ changes, created }] = TestBed.inject(HistoryMapper).map([
    { id: 1, change_at: '2024-05-06', changes: [{ attribute, prev, new: after }] },
  ]);
  const [entry] = changes!;
  const values = [entry.prev, entry.new].map((value) => shownValue(attribute, value));
  expect(`${attributeLabel(attribute)}: ${values.join(', ')}`).toBe(text);
  expect(created).toBe('2024-05-06');
});
