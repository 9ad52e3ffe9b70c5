import { TestBed } from '@angular/core/testing';
import { DebugPublicFunctions } from 'core/module/debug/console/DebugPublicFunctions';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { User } from 'core/module/user/User';
import { HookService } from 'core/utils/HookService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { service } from 'core/utils/service';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import { Session } from 'core/utils/storage/session/Session';
import { Token } from 'core/utils/storage/session/Token';
import { testStorage } from 'core/utils/storage/testing/storage';
import { DEVELOPER_SERVICES } from 'core/utils/tokens/DEVELOPER_SERVICES';

describe('In the console a developer', () => {
  const onTagScanned = vi.fn();
  let tools: Record<string, (...args: unknown[]) => unknown>;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        ...testStorage(),
        { provide: DEVELOPER_SERVICES, useValue: { Session } },
        { provide: NFCService, useValue: { onTagScanned } },
      ],
    });
    const functions = service(DebugPublicFunctions);
    service(HookService).execute('TOAST', 'For the user before');
    functions.addTo((tools = {}));
  });
  afterEach(() => vi.restoreAllMocks());

  it('scans any tag', () => {
    for (const tag of ['AA', { classifier: 'BB' }, { identifier: 'CC' }, undefined]) tools['scanTag'](tag);
    const ids = onTagScanned.mock.calls.map(([id]) => id as string);
    expect(ids).toEqual(['AA', 'BB', 'CC', expect.stringMatching(/^\w{8}$/)]);
  });

  it('finds services by name, and the toasts that were shown', () => {
    expect(tools['inject']('Session')).toBe(service(Session));
    expect(() => tools['inject']('Sesion')).toThrow('There are: Session');
    service(HookService).execute('TOAST', 'Saved');
    expect(tools['toasts']).toEqual(['Saved']);
  });

  it('reads the storage without anything to log in with', () => {
    const print = vi.spyOn(console, 'log').mockReturnValue();
    const card = new AccessCard({ id: 101, name: 'guard', classifier: 'CARD' });
    localStorage.setItem('qlm_debug', CircularJSON.stringify({ params: { tags: [card] } }));
    localStorage.setItem('manifest', '{"load":["app.js"]}');
    localStorage.setItem('other', 'plain text');
    service(Session).set({ token: new Token({ key: 'SECRET' }), user: new User({ id: 101, tagId: 'CARD' }) });
    tools['printLocalStorage']();
    tools['printSession']();
    localStorage.clear();

    const printed = new Map(print.mock.calls.map(([title, value]) => [(title as string).trim(), value as unknown]));
    expect(printed.get('manifest')).toEqual({ load: ['app.js'] });
    expect(printed.get('other')).toBe('plain text');
    expect(printed.get('user')).toMatchObject({ id: 101 });
    expect(JSON.stringify([...printed])).not.toMatch(/CARD|SECRET/);
  });
});
