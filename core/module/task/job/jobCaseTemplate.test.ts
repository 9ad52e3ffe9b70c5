import { FormFieldMultipleChoice } from 'core/module/task/form/field/FormFieldMultipleChoice';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { FormFieldTextOption } from 'core/module/task/form/field/FormFieldTextOption';
import { formCaseRecord } from 'core/module/task/job/jobCaseTemplate';

describe('The answers of an earlier choice', () => {
  const field = new FormFieldMultipleChoice({
    id: 1,
    options: [
      new FormFieldOption({ id: 'a', name: 'Gate' }),
      new FormFieldOption({ id: 'b', name: 'Door' }),
      new FormFieldTextOption({ id: 'c' }),
    ],
  });

  it.each([
    ['Door', ['Door']],
    [
      ['Gate', 'in the rain'],
      ['Gate', 'in the rain'],
    ],
    [['first', 'one too many'], ['first']],
    [undefined, []],
    ['', []],
  ])('%j stand in their places as %j', (value, chosen) => {
    const formFieldCases = [
      { id: 7, formfield_id: 1, type: 'Checkbox', value },
      { id: 8, formfield_id: 2, type: 'String', value: 'of a field that was deleted' },
    ];
    const record = { id: 1, created: '2026-01-01T00:00:00Z', entities: { formCase: { formFieldCases } } };
    const { formFieldCases: entries = [] } = formCaseRecord(record, [field]);
    expect(entries).toHaveLength(1);
    expect(entries[0].options!.filter(({ checked }) => checked).map((one) => one.value)).toEqual(chosen);
  });
});
