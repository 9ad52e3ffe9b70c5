import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NFCService, startTagReader } from 'core/utils/nfc/NFCService';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { PopupService } from 'core/utils/popup/PopupService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { SCAN_SOUND } from 'core/utils/tokens/SCAN_SOUND';
import { ToastService } from 'core/utils/toast/ToastService';

type Tag = { ndefMessage?: { payload: number[] }[] };

/** The phone's reader. It keeps one reader mode and every listener. */
class FakeReader {
  FLAG_READER_NFC_A = 1;
  FLAG_READER_NO_PLATFORM_SOUNDS = 256;
  flags: number[] = [];
  sessions = 0;
  reason?: string;
  private report: (tag: Tag) => void = () => undefined;

  readerMode(flags: number, report: (tag: Tag) => void): void {
    this.flags.push(flags);
    this.report = report;
  }
  addMimeTypeListener = vi.fn();
  addNdefListener(report: (event: { tag: Tag }) => void): void {
    this.report = (tag) => report({ tag });
  }
  beginSession(ok: () => void): void {
    this.sessions++;
    ok();
  }
  enabled(ok: () => void, err: (reason: string) => void): void {
    if (this.reason) err(this.reason);
    else ok();
  }
  bytesToString = (bytes: number[]) => new TextDecoder().decode(new Uint8Array(bytes));

  read(id: string): void {
    this.report({ ndefMessage: [{ payload: [...new TextEncoder().encode(id)] }] });
  }
  readEmptyTag(): void {
    this.report({});
    this.report({ ndefMessage: [] });
  }
}

describe('The tag reader', () => {
  const log = { warn: vi.fn(), info: vi.fn(), file: { debug: vi.fn(), info: vi.fn(), quiet: vi.fn() } };
  const toasts = { showLongToast: vi.fn() };
  let reader: FakeReader;
  let nfc: NFCService;
  let hooks: HookService;
  let scanned: unknown[];
  let user: { id: number } | null;
  let withSound: boolean;

  function start(kind: 'android' | 'ios'): void {
    reader = new FakeReader();
    pickUpPhone(kind, { NfcPlugin: reader });
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: log },
        { provide: ToastService, useValue: toasts },
        { provide: CURRENT_USER, useValue: { getCurrent: () => user } },
        { provide: SCAN_SOUND, useValue: { isScanSoundEnabled: () => withSound } },
      ],
    });
    startTagReader();
    phoneIsReady();
    nfc = TestBed.inject(NFCService);
    hooks = TestBed.inject(HookService);
    hooks.register('NFC_SCAN', (id) => scanned.push(id));
    hooks.execute('NFC_ENABLED');
  }

  /** Reads the tags at these times after the start. */
  function readAt(reads: [ms: number, id: string][]): void {
    const begin = Date.now();
    for (const [ms, id] of reads) {
      vi.setSystemTime(begin + ms);
      reader.read(id);
    }
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    [scanned, user, withSound] = [[], { id: 1 }, true];
  });

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each<{ what: string; kind: 'android' | 'ios'; reads: [number, string][]; counted: string[] }>([
    {
      what: 'a tag that lies at the phone',
      kind: 'android',
      reads: [
        [0, 'A'],
        [2000, 'A'],
        [3000, 'A'],
      ],
      counted: ['A', 'A'],
    },
    // The second read of B is refused because of the first, which came too soon after A.
    {
      what: 'two tags side by side',
      kind: 'android',
      reads: [
        [0, 'A'],
        [800, 'B'],
        [2000, 'B'],
        [3400, 'B'],
      ],
      counted: ['A', 'B'],
    },
    {
      what: 'a tag read on purpose again',
      kind: 'ios',
      reads: [
        [0, 'A'],
        [900, 'A'],
        [1500, 'A'],
      ],
      counted: ['A', 'A'],
    },
  ])('counts $what once on $kind', ({ kind, reads, counted }) => {
    start(kind);
    readAt(reads);
    expect(scanned).toEqual(counted);
  });

  it('hands on the whole payload but for the private character, and nothing of an empty tag', () => {
    start('android');
    reader.readEmptyTag();
    reader.read('\u0002deTor\uE000 2\uE000');
    expect(scanned).toEqual(['\u0002deTor 2']);
  });

  it('refuses tags while it is locked, and tells why; one unlock is enough', () => {
    start('android');
    nfc.lock();
    nfc.lock('NFC_LOCKED_DUE_TO_OPEN_FORM');
    readAt([[0, 'A']]);
    expect(toasts.showLongToast.mock.calls).toEqual([['NFC_LOCKED_DUE_TO_OPEN_FORM']]);
    nfc.unlock();
    readAt([
      [1500, 'A'],
      [2600, 'A'],
    ]);
    expect(scanned).toEqual(['A']);
  });

  it('refuses tags for a screen also after a wait popup has come and gone', () => {
    start('android');
    const allow = nfc.refuse('NFC_LOCKED_DUE_TO_OPEN_FORM');
    nfc.lock();
    nfc.unlock();
    readAt([[0, 'A']]);
    expect(toasts.showLongToast.mock.calls).toEqual([['NFC_LOCKED_DUE_TO_OPEN_FORM']]);
    allow();
    readAt([[2600, 'A']]);
    expect(scanned).toEqual(['A']);
  });

  it('keeps the sound of the reader until the user who logged in does not want it', () => {
    start('android');
    withSound = false;
    hooks.execute('LOGIN_COMPLETE');
    withSound = true;
    nfc.restart();
    expect(reader.flags).toEqual([1, 257, 1]);
  });

  it.each([null, { id: 1 }])(
    'never writes the whole id of a tag, which may be an identity card, to the log: %j',
    (current) => {
      start('android');
      user = current;
      readAt([
        [0, 'secret'],
        [100, 'secret'],
      ]);
      expect(scanned).toEqual(['secret']);
      expect(JSON.stringify(log.file.debug.mock.calls)).not.toContain('secret');
    },
  );

  it.each([true, false])('leads to its settings whoever agrees: %s', async (agrees) => {
    start('android');
    vi.spyOn(TestBed.inject(PopupService), 'confirm').mockResolvedValue(agrees);
    const open = vi.spyOn(TestBed.inject(DiagnosticService), 'switchToNFCSettings').mockResolvedValue();
    await nfc.switchToNFCSettings();
    expect(open).toHaveBeenCalledTimes(agrees ? 1 : 0);
  });

  it('starts one session on an iPhone, however often it is asked', () => {
    start('ios');
    nfc.startSession();
    vi.advanceTimersByTime(400);
    nfc.startSession();
    expect(reader.sessions).toBe(1);
    vi.advanceTimersByTime(200);
    nfc.startSession();
    expect(reader.sessions).toBe(2);
  });

  it.each([
    [undefined, true],
    ['NFC_DISABLED', true],
    ['NO_NFC', false],
  ])('is there when the phone answers %s: %s', async (reason, isThere) => {
    start('android');
    reader.reason = reason;
    expect(await nfc.hasNFC()).toBe(isThere);
  });
});
