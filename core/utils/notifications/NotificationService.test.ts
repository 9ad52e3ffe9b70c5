/*
 * Plays the notification service against a faked Android phone. The first table shows notices
 * under three package versions and compares the fields that reach the phone; the second plays push
 * messages into the callback that the service handed over. Both build the service through
 * usePhone, which also sets the package version that the service decides by.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { VersionService } from 'core/utils/update/VersionService';

type Answer = (value?: unknown) => void;

describe('notifications', () => {
  const shown: Record<string, unknown>[] = [];
  const setDefaults = vi.fn();
  let receive: (message: object) => void;
  const facilities = {
    'cordova.plugins.notification.local': {
      setDefaults,
      // Notes the notice first, then gives the phone's answer.
      schedule: (notice: Record<string, unknown>, ok: Answer) => (shown.push(notice), ok(true)),
    },
    FirebasexMessaging: {
      // Keeps the service's callback, so that a test can play the server through receive.
      onMessageReceived: (callback: typeof receive) => (receive = callback),
      setDefaultChannel: (_channel: object, ok: Answer) => ok(),
      deleteChannel: (_id: string, ok: Answer) => ok(),
    },
  };

  // The version has to be set before show or init is called, as both choose their plugin by it. A
  // slow phone starts without any facility.
  function usePhone(baseVersion: string, isSlow = false): NotificationService {
    pickUpPhone('android', isSlow ? {} : facilities);
    const service = TestBed.inject(NotificationService);
    phoneIsReady();
    TestBed.inject(VersionService).baseVersion = baseVersion;
    return service;
  }

  // Emptied in place, because the facilities push to this same array.
  beforeEach(() => (shown.length = 0));
  afterEach(putPhoneAway);

  // From 9.1.0 on the service leaves the channel's id and name out of the notice. Both older
  // packages get them, but under different field names.
  it.each([
    { baseVersion: '9.1.0', channel: {} },
    { baseVersion: '9.0.5', channel: { androidChannelId: 'ALARMS', androidChannelName: 'Alarms' } },
    { baseVersion: '8.9.0', channel: { channel: 'ALARMS', channelDescription: 'Alarms' } },
  ])('reach a user who looks away, on package $baseVersion too', async ({ baseVersion, channel }) => {
    const notifications = usePhone(baseVersion);
    const { ALARM } = notifications.CHANNEL;
    await notifications.show('ALARMS', 'Halle 3', ALARM);
    expect(shown).toEqual([]); // he looks at the app
    // The empty text is expected to arrive as undefined, not as an empty string.
    await notifications.show('ALARMS', '', ALARM, { alwaysShow: true });
    // With the view inactive, the next notice needs no alwaysShow.
    TestBed.inject(HardwareStatus).view.active = false;
    await notifications.show('No such key', 'Halle 3', ALARM);
    const look = { androidColor: '#CB403D', androidTimeoutAfter: 3_600_000, androidChannelImportance: 5, ...channel };
    expect(shown).toEqual([
      { id: expect.any(Number) as number, title: 'Alarms', text: undefined, ...look },
      { id: expect.any(Number) as number, title: 'No such key', text: 'Halle 3', ...look },
    ]);
    // With equal ids the second notice would replace the first on the phone.
    expect(shown[0].id).not.toBe(shown[1].id);
  });

  it.each([
    { phone: 'phone', isSlow: false },
    { phone: 'phone whose facilities show up late', isSlow: true },
  ])(
    'from the server are handed on by a $phone, with their data as a record; damaged ones are not',
    async ({ isSlow }) => {
      const messages: unknown[] = [];
      // The mock outlives a case, and its calls are counted below.
      setDefaults.mockClear();
      const notifications = usePhone('9.1.0', isSlow);
      TestBed.inject(HookService).register('REMOTE_NOTIFICATION', (message) => messages.push(message));
      const isReady = notifications.init();
      // init is already waiting when the facilities turn up 300 ms later, so it may not be awaited
      // before this line.
      if (isSlow) setTimeout(() => pickUpPhone('android', facilities), 300);
      await isReady;
      expect(setDefaults).toHaveBeenCalledOnce();
      receive({ subject: 'SWAP', data: '{"id":4}' });
      // JSON that breaks off is dropped, and the next message still gets through.
      receive({ subject: 'SWAP', data: '{"id":' });
      receive({ subject: 'PLAIN' });
      expect(messages).toEqual([{ subject: 'SWAP', data: { id: 4 } }, { subject: 'PLAIN' }]);
    },
  );
});
