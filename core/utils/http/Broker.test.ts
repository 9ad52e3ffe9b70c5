/*
 * Checks what `httpGet` makes of different replies, through a small subclass that opens the
 * protected method to the test. Only Http is replaced, so the route is still filled in by
 * UrlBuilder.
 */
import { TestBed } from '@angular/core/testing';
import { Broker } from 'core/utils/http/Broker';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Http } from 'core/utils/http/Http';

class KeyBroker extends Broker {
  fetchKeys(): Promise<unknown> {
    return this.httpGet('zone/{zoneId}/keys', { ids: { zoneId: 7 } });
  }
}

it('A broker gives the result of a reply, the whole reply without one, and fails when a web page answers', async () => {
  const get = vi.fn<() => Promise<HTTPResponse>>();
  TestBed.configureTestingModule({ providers: [{ provide: Http, useValue: { get } }] });
  const fetched = (data?: unknown) => {
    get.mockResolvedValue(new HTTPResponse({ data }));
    return new KeyBroker().fetchKeys();
  };

  // Zero and null are results as well; only undefined leads to the whole reply.
  expect(await fetched({ status: 100, result: 0 })).toBe(0);
  expect(await fetched({ status: 100, result: null })).toBeNull();
  expect(await fetched({ status: 100 })).toMatchObject({ data: { status: 100 } });
  expect(await fetched()).toBeInstanceOf(HTTPResponse);
  await expect(fetched('<html>Welcome to our hotel</html>')).rejects.toBeInstanceOf(HTTPReject);
  // Only the end of the address is compared, as UrlBuilder decides what comes before the route.
  expect(get).toHaveBeenCalledWith(expect.stringMatching(/zone\/7\/keys$/), expect.anything());
});
