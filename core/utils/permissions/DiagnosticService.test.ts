/*
 * Checks the diagnostics service against a faked phone that has just the members a case gives it.
 * It covers the refusal texts by platform and package version, members that are missing, settings
 * pages that do not answer, and handlers that are taken back. start has to run before the service
 * is used, and time is faked throughout because the service waits for the package version.
 */
import { TestBed } from '@angular/core/testing';
import { NotFound } from 'core/utils/errors/$error';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { VersionService } from 'core/utils/update/VersionService';

type Facility = Record<string, (...args: never[]) => unknown>;

describe('The diagnostics of the phone', () => {
  /** Without a kind in a desktop browser. */
  function start(kind?: 'android' | 'ios', facility: Facility = {}): DiagnosticService {
    // The phone comes before the service, whose constructor picks the status texts by platform.
    if (kind) pickUpPhone(kind, { 'cordova.plugins.diagnostic': facility });
    const diagnostics = TestBed.inject(DiagnosticService);
    if (kind) phoneIsReady();
    return diagnostics;
  }

  beforeEach(() => vi.useFakeTimers());

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  // An iPhone has no entry for a single refusal, so once is left out there. In the browser
  // 'NOT_SET' counts as older than 8.1.0; with no version at all the current texts stay.
  it.each<{ kind?: 'android' | 'ios'; version?: string; once?: string; always: string }>([
    { kind: 'ios', version: '8.0.9', always: 'denied' },
    { kind: 'ios', version: '8.1.0', always: 'denied_always' },
    { kind: 'android', version: '8.0.9', once: 'DENIED', always: 'DENIED_ALWAYS' },
    { kind: 'android', version: '8.1.0', once: 'DENIED_ONCE', always: 'DENIED_ALWAYS' },
    { kind: undefined, version: 'NOT_SET', once: 'DENIED', always: 'DENIED_ALWAYS' },
    { kind: 'ios', version: undefined, always: 'denied_always' },
  ])('know the refusals of $kind with package $version', async ({ kind, version, once, always }) => {
    const diagnostics = start(kind);
    // The version comes late on a slow phone.
    await vi.advanceTimersByTimeAsync(8000);
    TestBed.inject(VersionService).baseVersion = version;
    // Gives the service's wait time to notice the version, or to give up.
    await vi.advanceTimersByTimeAsync(3000);
    // Read this late because the service changes the entries after it was built.
    const { DENIED_ONCE, DENIED_ALWAYS } = diagnostics.PERMISSION_STATUS;
    expect([DENIED_ONCE, DENIED_ALWAYS]).toEqual([once, always]);
  });

  it('count the Bluetooth permissions as given where the phone has no such question', async () => {
    // The facility is empty, so this answer comes from the service itself.
    const granted = { BLUETOOTH_SCAN: 'GRANTED', BLUETOOTH_CONNECT: 'GRANTED' };
    expect(await start('android').getBluetoothAuthorizationStatuses()).toEqual(granted);
  });

  it('lead to a page of the settings that never answers; an iPhone has one page for all', async () => {
    // The first mock never calls back, yet the call must resolve. The second answers, as the
    // general settings page is waited for.
    const [switchToNFCSettings, switchToSettings] = [vi.fn(), vi.fn((ok: () => void) => ok())];
    await start('android', { switchToNFCSettings }).switchToNFCSettings();
    expect(switchToNFCSettings).toHaveBeenCalledOnce();

    putPhoneAway();
    // Without the reset, inject would give the Android service again.
    TestBed.resetTestingModule();
    const iPhone = start('ios', { switchToSettings });
    await iPhone.switchToNFCSettings();
    expect(switchToSettings).toHaveBeenCalledOnce();
    // This iPhone has switchToSettings alone; a missing member ends in NotFound.
    await expect(iPhone.switchToBluetoothSettings()).rejects.toBeInstanceOf(NotFound);
    await expect(iPhone.getLocationMode()).rejects.toBeInstanceOf(NotFound);
    expect(await iPhone.hasBluetoothLESupport()).toBe(true);
  });

  it('report the switches until the handler is taken back', () => {
    let handler: ((state: string) => void) | undefined;
    const seen: string[] = [];
    const diagnostics = start('android', {
      // Like the phone, it keeps one handler; a call without an argument clears it, so
      // 'powered_on' reaches nobody.
      registerNFCStateChangeHandler: (given?: typeof handler) => (handler = given),
    });
    const stop = diagnostics.registerNFCStateChangeHandler((state) => seen.push(state));
    handler?.('powered_off');
    stop();
    handler?.('powered_on');
    expect(seen).toEqual(['powered_off']);
  });
});
