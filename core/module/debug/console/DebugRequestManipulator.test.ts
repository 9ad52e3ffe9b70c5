import { DebugRequestManipulator } from 'core/module/debug/console/DebugRequestManipulator';
import { Config } from 'core/utils/config/Config';
import { service } from 'core/utils/service';

const API = 'https://api.example.org/app/';

describe('Canned replies', () => {
  let table: DebugRequestManipulator;

  beforeEach(() => {
    service(Config).stage.api = API;
    table = service(DebugRequestManipulator);
  });

  it.each<[mock: string, ofMethod: string | undefined, url: string, method: string | undefined, found: boolean]>([
    ['/zones', undefined, `${API}zones`, 'GET', true],
    ['zones', undefined, '/zones', 'POST', true],
    ['zones', undefined, `${API}zones?page=2`, 'GET', false],
    ['zones', undefined, `${API}zones/7`, 'GET', false],
    ['zones/**', 'put', `${API}zones/7`, 'PUT', true],
    ['zones/**', 'put', `${API}zones/7`, 'GET', false],
    ['zones', 'POST', `${API}zones`, undefined, false],
    ['https://files.example.org/a.zip', undefined, 'https://files.example.org/a.zip', 'GET', false],
    ['https://files.example.org/**', undefined, 'https://files.example.org/a.zip', 'GET', true],
  ])('for %s (%s) serve %s (%s): %s', (mock, ofMethod, url, method, found) => {
    table.mock(mock, { method: ofMethod });
    expect(!!table.getMock(url, method)).toBe(found);
  });

  it('of one request replace each other, and the first that fits answers', () => {
    const replaced = table.mock('/zones', { response: { data: 1 } });
    const calls = table.mock('zones', { response: { data: 2 } });
    table.mock('zones', { method: 'POST' });
    expect(calls).not.toBe(replaced);
    expect(table.mocks).toHaveLength(2);
    expect(table.getMock('zones', 'POST')).toMatchObject({ response: { data: 2 } });
    table.reject({ status: -1 });
    expect(table.mocks[1]).toMatchObject({ response: undefined, reject: { status: -1 } });
    table.mockClearAll();
    expect(table.getMock('zones', 'POST')).toBeUndefined();
    expect(() => table.mock('zones', undefined as never)).toThrow();
  });
});
