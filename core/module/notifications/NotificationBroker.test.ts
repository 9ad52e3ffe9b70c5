import { TestBed } from '@angular/core/testing';
import { NotificationBroker } from 'core/module/notifications/NotificationBroker';
import { Http } from 'core/utils/http/Http';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

it('an event without a name keeps nobody from hearing the others', async () => {
  const confirmed = { event: 'alarm:confirmed', data: null };
  const result = [null, {}, { event: null }, confirmed];
  TestBed.configureTestingModule({
    providers: [
      { provide: Http, useValue: { put: () => Promise.resolve({ data: { result } }) } },
      { provide: UrlBuilder, useValue: { get: (route: string) => route } },
    ],
  });
  expect(await TestBed.inject(NotificationBroker).poll(['alarm'])).toEqual([confirmed]);
});
