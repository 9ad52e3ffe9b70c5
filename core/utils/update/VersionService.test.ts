/*
 * Checks how VersionService works out the version of the package and that of the scripts from the
 * packaged manifest, the copy stored under `manifest` and the mock settings. A stubbed `fetch`
 * hands out what `packaged` resolves to, and a picked-up phone makes the service read instead of
 * taking the mock values. Since `refresh` returns before its promises settle, each test goes
 * through `read`, which waits before it hands over the service.
 */
import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { VersionService } from 'core/utils/update/VersionService';

describe('The installed versions', () => {
  const packaged = vi.fn();
  const error = vi.fn();

  beforeEach(() => {
    vi.clearAllMocks();
    localStorage.removeItem('manifest');
    vi.stubGlobal('fetch', () => Promise.resolve({ json: packaged }));
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: { error } }] });
  });

  afterEach(() => {
    localStorage.removeItem('manifest');
    vi.unstubAllGlobals();
    putPhoneAway();
  });

  async function read(): Promise<VersionService> {
    const versions = service(VersionService);
    versions.refresh();
    // The stubbed fetch and the `then`s of `refresh` need only microtasks, so one timer turn is
    // enough for the fields to be set.
    await new Promise((resolve) => setTimeout(resolve));
    return versions;
  }

  // The second copy has no version and the third is JSON cut short: both times the scripts count
  // as those of the package, 9.1.5.
  it.each([
    { stored: '{"versionReadable":"9.2.0"}', appVersion: '9.2.0' },
    { stored: '{"files":[]}', appVersion: '9.1.5' },
    { stored: '{"versionReada', appVersion: '9.1.5' },
  ])('with the update $stored are 9.1.5 and $appVersion', async ({ stored, appVersion }) => {
    pickUpPhone('android');
    packaged.mockResolvedValue({ versionReadable: '9.1.5' });
    localStorage.setItem('manifest', stored);
    expect(await read()).toMatchObject({ baseVersion: '9.1.5', appVersion });
  });

  // Parts compare as numbers: 9.1.10 is above 9.1.5, though as text it would sort below.
  it.each([
    ['9.1.5', true],
    ['9.1.10', true],
    ['10.0.0', true],
    ['8.15.6', false],
    ['NOT_SET', false],
  ])('reach 9.1.5 with %s: %s', async (versionReadable, reached) => {
    pickUpPhone('android');
    packaged.mockResolvedValue({ versionReadable });
    expect(service(VersionService).isBaseVersionAtLeast('9.1.5')).toBe(false); // not read yet
    expect((await read()).isBaseVersionAtLeast('9.1.5')).toBe(reached);
  });

  it.each([
    [true, true],
    [1, true],
    ['TRUE ', true],
    ['yes', false],
    ['1', false],
    [undefined, false],
  ])('are of a package signed with %j: %s', async (isSigned, expected) => {
    pickUpPhone('android');
    packaged.mockResolvedValue({ versionReadable: '9.1.5', isSigned });
    expect((await read()).isSigned).toBe(expected);
  });

  it('stay as they were when the package cannot be read', async () => {
    pickUpPhone('android');
    packaged.mockResolvedValue({ versionReadable: '9.1.5' });
    await read();
    // The failed read yields undefined, and `??` in `refresh` then keeps the 9.1.5 of the first
    // read in both fields.
    packaged.mockRejectedValue(new Error('no file'));
    expect(await read()).toMatchObject({ baseVersion: '9.1.5', appVersion: '9.1.5' });
    expect(error).toHaveBeenCalled();
  });

  it('are those that a developer wants, or none, in a desktop browser', async () => {
    // No phone is picked up here, so the mock settings apply and `fetch` is not used.
    service(Config).stage.dev.mock.version.base = '8.0.0';
    expect(await read()).toMatchObject({ baseVersion: '8.0.0', appVersion: 'NOT_SET', isSigned: false });
  });
});
