import { TestBed } from '@angular/core/testing';
import { CounterSettingsModal } from 'core/module/counter/CounterSettingsModal';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';
import { VersionService } from 'core/utils/update/VersionService';

registerIcons();

const close = vi.fn();
const download = vi.fn();
const inForce = { count: 7, settings: { threshold: 50, sound: false } };

function open(): CounterSettingsModal {
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalHandle, useValue: { p: inForce, close } },
      { provide: ApkUpdateLoader, useValue: { download } },
      { provide: PopupService, useValue: { confirm: () => Promise.resolve(true) } },
    ],
  });
  return TestBed.createComponent(CounterSettingsModal).componentInstance;
}

beforeEach(() => vi.clearAllMocks());
afterEach(putPhoneAway);

it.each([
  { typed: [250, 80], applied: [250, 80] },
  { typed: [-1_000_000, 0], applied: [-1_000_000, 0] },
  { typed: [null, null], applied: [0, 100] },
  { typed: [2_000_000, 1.5], applied: [0, 100] },
])('Initial value and limit $typed become $applied', ({ typed: [count, threshold], applied }) => {
  const dialog = open();
  expect(dialog.isChanged).toBe(false);
  Object.assign(dialog, { count, settings: { ...dialog.settings, threshold } });
  expect(dialog.isChanged).toBe(true);
  dialog.apply();
  expect(close).toHaveBeenCalledWith({ count: applied[0], settings: { threshold: applied[1], sound: false } });
});

it.each([
  ['8.3.9', false],
  [undefined, false],
  ['8.4.0', true],
])('A phone with the package %s has the sounds: %s', async (version, has) => {
  pickUpPhone('android');
  const dialog = open();
  service(VersionService).baseVersion = version;
  dialog.settings.sound = true;
  await dialog.checkSound();
  expect([dialog.settings.sound, download.mock.calls.length]).toEqual([has, has ? 0 : 1]);
});
