import { TestBed } from '@angular/core/testing';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import { FormFieldLabel } from 'core/module/task/form/field/FormFieldLabel';
import { FormFieldNumber } from 'core/module/task/form/field/FormFieldNumber';
import { Form } from 'core/module/task/form/Form';
import { FormCaseBroker } from 'core/module/task/form/FormCaseBroker';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import { Image } from 'core/utils/camera/Image';
import { testStorage } from 'core/utils/storage/testing/storage';
import { SyncService } from 'core/utils/sync/SyncService';

describe('What is sent of a form', () => {
  const uploadFormFieldImage = vi.fn(() => Promise.resolve());
  let dao: FormCaseDAO;

  beforeEach(() => {
    uploadFormFieldImage.mockClear();
    TestBed.configureTestingModule({
      providers: [...testStorage(), { provide: FormCaseBroker, useValue: { uploadFormFieldImage } }],
    });
    dao = TestBed.inject(FormCaseDAO);
  });

  it('names each field, and tells nothing from cleared', () => {
    const fields = [
      new FormFieldLabel({ id: 1, name: 'Where' }),
      ...[2, 3, 4].map((id) => new FormFieldNumber({ id })),
    ];
    const formCase = dao.createCase(new Form({ id: 7, fields }));
    formCase.fieldCases![2].answer(0);
    formCase.fieldCases![3].answer(null);
    const { formId, formFields } = dao.mapOut(formCase);
    const plain = (value: unknown) => JSON.parse(JSON.stringify(value)) as unknown;
    expect([formId, plain(formFields)]).toEqual([
      7,
      [
        { id: 1, name: 'Where' },
        { id: 2, type: 'Number' },
        { id: 3, type: 'Number', value: 0 },
        { id: 4, type: 'Number', value: null },
      ],
    ]);
  });

  it('holds a photo until it was handed to an upload, in each field, and again when it comes back', () => {
    const formCase = dao.createCase(new Form({ id: 7, fields: [1, 2, 3].map((id) => new FormFieldImage({ id })) }));
    const [first, second, third] = formCase.fieldCases!;
    const write = () => {
      const sent = dao.mapOut(formCase).formFields.map(({ id, value, uploaded, copyFromFormFieldCaseId }) => {
        return [id, value ?? uploaded ?? copyFromFormFieldCaseId];
      });
      void dao.uploadImageFieldCases(formCase, undefined);
      return Object.fromEntries(sent) as Record<number, unknown>;
    };
    const withdraw = vi.spyOn(TestBed.inject(SyncService), 'withdraw');
    const photo = new Image({ path: 'file:///1.jpg' });
    first.answer(photo);
    second.answer(photo);
    Object.assign(third, { value: new Image({ aws: 'https://files/9' }), templateId: 99 });
    expect(write()).toEqual({ 1: false, 2: false, 3: 99 });
    expect(write()).toEqual({ 3: 99 });
    first.answer(undefined);
    withdraw.mockClear();
    expect(write()).toEqual({ 1: undefined, 3: 99 });
    expect(withdraw.mock.calls.flat()).toEqual([expect.stringMatching(/1$/), expect.stringMatching(/3$/)]);
    expect(dao.mapOut(formCase).formFields[0].value).toBeNull();
    first.answer(photo);
    expect(write()).toEqual({ 1: false, 3: 99 });
    expect(uploadFormFieldImage).toHaveBeenCalledTimes(3);
  });
});
