import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { KeyHandOver } from 'core/module/scannable/key/KeyHandOver';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { AssignKeyModal } from 'core/module/scannable/key/ui/AssignKeyModal';
import { ReceiverForm } from 'core/module/scannable/key/ui/ReceiverForm';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { SignatureField } from 'core/utils/forms/signature/SignatureField';
import { SignaturePadModal } from 'core/utils/forms/signature/SignaturePadModal';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';
import { useLanguage } from 'core/utils/translation/translate';

registerIcons();

const ME = 101;
const SIGNATURE = 'data:image/png;base64,AA==';
const heldBy = (id: number) => ({ user: { id, lastName: `User ${id}`, date: '2025-03-12T11:00:00' } });
const key = (id: number, more?: Partial<KeyRecord>): KeyRecord => ({ id, type: 'key', name: `Key ${id}`, ...more });
const ring = (children: KeyRecord[], more?: Partial<KeyRecord>): KeyRecord => ({
  ...key(1, more),
  type: 'keyring',
  children,
});

function open(record: KeyRecord) {
  const modal = { p: { key: record, userId: ME } };
  const unused = [KeyHandOver, Log, ToastService].map((provide) => ({ provide, useValue: {} }));
  TestBed.configureTestingModule({ providers: [{ provide: ModalHandle, useValue: modal }, ...unused] });
  const fixture = TestBed.createComponent(AssignKeyModal);
  fixture.detectChanges();
  return { fixture, page: fixture.nativeElement as HTMLElement };
}

function show(record: KeyRecord) {
  const { page } = open(record);
  return {
    buttons: [...page.querySelectorAll('ion-button')].map((button) => button.textContent.trim()),
    boxes: [...page.querySelectorAll('li')].map((line) => line.querySelector('input')?.checked),
    text: page.textContent.replace(/\s+/g, ' '),
  };
}

beforeEach(() => useLanguage('en_us'));

it.each([
  { what: 'is folded when all its keys are free', record: ring([key(2), key(3)]), boxes: [] },
  {
    what: 'leaves a key to the colleague who has it, and shows so',
    record: ring([key(2), key(3, heldBy(103)), key(4, heldBy(ME))]),
    boxes: [false, undefined, true], // who has a key already need not choose it
  },
])('A ring $what', ({ record, boxes }) => {
  expect(show(record)).toMatchObject({ boxes, buttons: ['Take'] });
});

it('A ring of the guard is returned whole', () => {
  const mine = show(ring([key(2, heldBy(103)), key(3)], heldBy(ME)));
  expect(mine).toMatchObject({ boxes: [], buttons: ['Return'] });
});

it.each([
  { record: key(2, { trackLocation: true }), has: ['location'], hasNot: ['keyring', 'Taken by'] },
  { record: key(2, { trackLocation: true, ...heldBy(ME) }), has: ['Taken by User 101'], hasNot: ['location'] },
  {
    record: key(2, { parent: { type: 'keyring', name: 'Night', keyNumber: 'R1' } }),
    has: ['keyring: Night (R1)'],
    hasNot: [],
  },
  { record: key(2, { parent: { type: 'building', name: 'Hall' } }), has: [], hasNot: ['Hall'] },
  { record: key(2, { transferable: true }), has: ['3rd person'], hasNot: [] },
])('A key tells what the guard has to know: $has', ({ record, has, hasNot }) => {
  const { text } = show(record);
  expect(has.filter((part) => !text.includes(part))).toEqual([]);
  expect(hasNot.filter((part) => text.includes(part))).toEqual([]);
});

it('What a receiver has entered and signed is still there after a look at the key', async () => {
  const { fixture, page } = open(key(2, { transferable: true }));
  const tap = async (button: string) => {
    page.querySelector<HTMLElement>(button)!.click();
    fixture.detectChanges();
    await fixture.whenStable();
    fixture.detectChanges();
  };
  const form = () => fixture.debugElement.query(By.directive(ReceiverForm));
  const fields = () => [...page.querySelectorAll<HTMLInputElement>('input, textarea')];
  await tap('ion-footer ion-button.quiet');
  for (const field of fields()) {
    field.value = `The ${field.name}`;
    field.dispatchEvent(new Event('input'));
  }
  const signature = form().query(By.directive(SignatureField)).componentInstance as SignatureField;
  vi.spyOn(service(SignaturePadModal), 'open').mockResolvedValue(SIGNATURE);
  await signature.sign();
  await tap('modal-header button'); // back
  expect(form()).toBeNull();
  await tap('ion-footer ion-button.quiet');
  expect(fields().map(({ value }) => value)).toEqual(['The name', 'The notes']);
  expect(page.querySelector('signature-field img')!.getAttribute('src')).toBe(SIGNATURE);
});
