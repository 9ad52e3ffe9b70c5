import { TestBed } from '@angular/core/testing';
import { NotificationBroker } from 'core/module/notifications/NotificationBroker';
import { NotificationDAO } from 'core/module/notifications/NotificationDAO';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { NotificationService } from 'core/utils/notifications/NotificationService';

const broker = {
  queueActivity: vi.fn(() => Promise.resolve()),
  sendActivity: vi.fn<(timeoutMs: number) => Promise<unknown>>(),
  setRemoteNotificationToken: vi.fn(() => Promise.resolve()),
};
let user: User | undefined;
const getToken = vi.fn(() => Promise.resolve('push-token'));

function start(): NotificationDAO {
  TestBed.configureTestingModule({
    providers: [
      { provide: NotificationBroker, useValue: broker },
      { provide: UserDAO, useValue: { getCurrent: () => user } },
      { provide: NotificationService, useValue: { getToken } },
    ],
  });
  return TestBed.inject(NotificationDAO);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
});
afterEach(() => {
  vi.useRealTimers();
});

it('an urgent sign of life goes through the queue and, up to three times, past it', async () => {
  const notifications = start();
  broker.sendActivity.mockRejectedValueOnce('no network').mockRejectedValueOnce('no network').mockResolvedValue({});
  await notifications.broadcastActivity();
  expect(broker.sendActivity).not.toHaveBeenCalled();
  await notifications.broadcastActivity(true);
  await vi.advanceTimersByTimeAsync(1999);
  expect(broker.sendActivity.mock.calls).toEqual([[5000]]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(broker.sendActivity.mock.calls).toEqual([[5000], [10_000], [10_000]]);
  expect(broker.queueActivity).toHaveBeenCalledTimes(2);
});

it('only who uses the roster is reached by push messages, in his language', async () => {
  const notifications = start();
  await notifications.setRemoteNotificationToken();
  user = new User({ id: 7, modules: { roster: false } });
  await notifications.setRemoteNotificationToken();
  expect(getToken).not.toHaveBeenCalled();

  user = new User({ id: 7, modules: { roster: true } });
  await notifications.setRemoteNotificationToken();
  await notifications.setRemoteNotificationToken('POLISH');
  getToken.mockRejectedValueOnce('not installed');
  await notifications.setRemoteNotificationToken('POLISH');
  expect(broker.setRemoteNotificationToken.mock.calls).toEqual([
    ['push-token', undefined],
    ['push-token', 'PL'],
  ]);
});
