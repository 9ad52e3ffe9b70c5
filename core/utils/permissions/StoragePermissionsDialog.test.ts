/*
 * Plays a user who answers the storage dialog on a faked Android phone. ask opens the dialog, taps
 * the named button on the popups that show, and gives back their button texts with the final
 * result. The cases steer it through status, the phone's current state, and answers, which the
 * phone's own question uses up in order.
 */
import { TestBed } from '@angular/core/testing';
import { StoragePermissionsDialog } from 'core/utils/permissions/StoragePermissionsDialog';
import { PopupService } from 'core/utils/popup/PopupService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

type Answer<T> = (ok: (answer: T) => void) => void;

describe('Asking for the storage', () => {
  // Answers at once, because the service waits for this page.
  const switchToSettings = vi.fn((ok: () => void) => ok());
  let status: string;
  /** What the user answers to the phone's own question, one after the other. */
  let answers: string[];

  afterEach(() => putPhoneAway());

  /** Taps the button as often as a popup shows, and tells the texts of all. */
  async function ask(button: string): Promise<{ asked: string[]; isAllowed: boolean }> {
    const getExternalStorageAuthorizationStatus: Answer<string> = (ok) => ok(status);
    // Moves the status along with the answer, so that the check at the end agrees with what the
    // user chose.
    const requestExternalStorageAuthorization: Answer<string> = (ok) => ok((status = answers.shift()!));
    const isExternalStorageAuthorized: Answer<boolean> = (ok) => ok(status === 'GRANTED');
    pickUpPhone('android', {
      'cordova.plugins.diagnostic': {
        getExternalStorageAuthorizationStatus,
        requestExternalStorageAuthorization,
        isExternalStorageAuthorized,
        switchToSettings,
      },
    });
    const dialog = TestBed.inject(StoragePermissionsDialog);
    const popups = TestBed.inject(PopupService);
    phoneIsReady();
    const asked: string[] = [];
    let isAllowed: boolean | undefined;
    // Not awaited: the dialog cannot end before the taps below.
    void dialog.askForPermission().then((answer) => (isAllowed = answer));
    // Runs again until the check at its end passes, so popups that open one after the other are
    // all tapped.
    await vi.waitFor(() => {
      const popup = popups.open.at(-1);
      if (popup) {
        asked.push(popup.buttons.map(({ text }) => text).join(', '));
        popup.tap(
          popup.buttons.find(({ text }) => text === button)!,
          new Event('click'),
        );
      }
      expect(isAllowed).toBeDefined();
    });
    return { asked, isAllowed: isAllowed! };
  }

  it('explains what it is for until the user has decided', async () => {
    // The first refusal is not final, so the explanation comes twice: before DENIED_ONCE and
    // before GRANTED.
    [status, answers] = ['NOT_REQUESTED', ['DENIED_ONCE', 'GRANTED']];
    const grant = 'Grant authorization';
    expect(await ask(grant)).toEqual({ asked: [grant, grant], isAllowed: true });
  });

  it('ends with a refusal for good', async () => {
    // A final refusal within the loop ends it. The settings are offered just when the status is
    // DENIED_ALWAYS from the start.
    [status, answers] = ['DENIED_ONCE', ['DENIED_ALWAYS']];
    expect(await ask('Grant authorization')).toMatchObject({ isAllowed: false });
    expect(switchToSettings).not.toHaveBeenCalled();
  });

  it('leads to the settings when the phone asks no more', async () => {
    // No answers are needed, as the phone is not asked. The visit to the settings leaves the
    // status as it was, hence false.
    [status, answers] = ['DENIED_ALWAYS', []];
    const { asked, isAllowed } = await ask('Settings');
    expect([asked.length, isAllowed]).toEqual([1, false]);
    expect(switchToSettings).toHaveBeenCalledOnce();
  });
});
