import { Injectable, NgZone, inject } from '@angular/core';
import { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { TagReadings } from 'core/utils/nfc/TagReadings';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Platform } from 'core/utils/platform/Platform';
import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PopupService } from 'core/utils/popup/PopupService';
import { optionalService, service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { SCAN_SOUND } from 'core/utils/tokens/SCAN_SOUND';
import type { TagReader } from 'core/utils/tokens/NFC';
import { VibrationService } from 'core/utils/phone/VibrationService';

interface Tag {
  ndefMessage?: { payload: number[] }[];
}

/** The phone's tag reader. */
interface Reader {
  FLAG_READER_NFC_A: number;
  FLAG_READER_NO_PLATFORM_SOUNDS: number;
  readerMode(flags: number, report: Success<Tag>, err: Failure): void;
  addMimeTypeListener(type: string, report: Success<{ tag: Tag }>, ok: Success, err: Failure): void;
  addNdefListener(report: Success<{ tag: Tag }>, ok: Success, err: Failure): void;
  beginSession(ok: Success, err: Failure): void;
  enabled(ok: Success, err: (reason: string) => void): void;
  bytesToString(bytes: number[]): string;
}

/** The same tag is read again and again while it lies at the phone. */
const SAME_TAG_MS = 2500;
const ANY_TAG_MS = 1000;
const SESSION_MS = 500;
/** A phone that is only slow has a reader all the same. */
const LONGEST_ANSWER_MS = 10_000;
const NO_NFC = 'NO_NFC';
/** Left in the ids of some tags by the software that wrote them. */
const PRIVATE_CHARACTER = /\uE000/g;

/** The only source of scanned tags: whoever cares listens to `NFC_SCAN`. */
@Injectable({ providedIn: 'root' })
export class NFCService implements TagReader {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly readings = inject(TagReadings);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  private readonly zone = inject(NgZone);
  private locked = false;
  private lockMessage?: string;
  private readonly refusals = new Set<{ message: string }>();

  init(): void {
    if (this.platform.isIOS) {
      this.reader?.addNdefListener(
        ({ tag }) => this.read(tag),
        () => void this.log.file.info('NFCService: NDEF Listener started'),
        (error) => this.warn(error),
      );
    } else if (this.platform.isAndroid) {
      const { NFC_ENABLED, LOGIN_COMPLETE } = this.hooks.HOOK;
      this.hooks.register(NFC_ENABLED, () => this.startReading());
      // The sound of the reader follows the user who has just logged in.
      this.hooks.register(LOGIN_COMPLETE, () => this.enableReaderMode());
    }
  }

  /** The entry of every read. Rejected reads do not make the user wait longer. */
  onTagScanned(id: string): void {
    const tagId = id.replace(PRIVATE_CHARACTER, '');
    this.readings.note(tagId);
    if (this.platform.isAndroid && this.time.tempLock(`NFC_SCAN${id}`, SAME_TAG_MS)) {
      this.log.file.debug(`Rejecting duplicate scan: ${loggable(id)}`);
      return;
    }
    if (this.time.tempLock('NFC_SCAN', ANY_TAG_MS)) {
      this.log.file.debug(`Rejecting successive scan: ${loggable(id)}`);
      return;
    }
    this.log.file.debug(`NFC: ${loggable(id)}`);
    const [refusal] = this.refusals;
    if (this.locked || refusal) {
      this.toasts.showLongToast(this.lockMessage ?? refusal?.message ?? 'NFC_SCANNING_LOCKED');
      return;
    }
    this.vibration.short();
    this.hooks.execute(this.hooks.HOOK.NFC_SCAN, tagId);
  }

  /** Starts a reader session on phones that read tags only on demand (iOS). */
  startSession(): void {
    if (!this.platform.isIOS || this.time.tempLock('nfc-session', SESSION_MS)) return;
    this.reader?.beginSession(
      () => void this.log.file.quiet('NFCSession started'),
      (error) => this.warn(error),
    );
  }

  /** After the user has switched the scan sound. */
  restart(): void {
    if (this.platform.isAndroid) this.enableReaderMode();
  }

  /** While locked, a scanned tag is refused with this text. One flag, not a counter: the last call wins. */
  lock(message?: string): void {
    this.locked = true;
    this.lockMessage = message;
  }

  unlock(): void {
    this.locked = false;
    this.lockMessage = undefined;
  }

  /**
   * Refuses tags with this text until the given function is called. Every change of screen and every wait popup ends
   * with `unlock`, which does not end this.
   */
  refuse(message: string): () => void {
    const refusal = { message };
    this.refusals.add(refusal);
    return () => void this.refusals.delete(refusal);
  }

  /** Rejects with the reader's reason. */
  isEnabled(): Promise<boolean> {
    if (this.platform.isBrowser) return Promise.resolve(true);
    const { reader } = this;
    if (!reader) return Promise.reject(NO_NFC);
    return answerWithin<boolean>(LONGEST_ANSWER_MS, (ok, err) => reader.enabled(() => ok(true), err));
  }

  /** Also true when the reader is switched off. */
  hasNFC(): Promise<boolean> {
    return this.isEnabled().catch((reason: unknown) => {
      if (reason === NO_ANSWER) throw reason;
      return reason !== NO_NFC;
    });
  }

  /** Asks whether to go to the phone's settings for its reader. */
  async switchToNFCSettings(): Promise<void> {
    const isWanted = await service(PopupService).confirm({
      titleI18n: 'NFC_SETTINGS_DISABLED',
      templateI18n: 'OPEN_SETTINGS',
      ignoreNewOnSamePriority: true,
    });
    if (isWanted) await service(DiagnosticService).switchToNFCSettings();
  }

  /** What the phone has to be set up for before it can read tags. */
  getDependencies(): DependencyGroup[] {
    const { nfc } = service(HardwareStatus);
    const diagnostics = service(DiagnosticService);
    return [
      new DependencyGroup({
        name: 'nfc',
        icon: 'radio-outline',
        dependencies: [
          new Dependency({
            watch: true,
            skipOnResolve: true,
            check: () => this.hasNFC(),
            failInstruction: 'DEVICE_DOES_NOT_HAVE_NFC',
          }),
          new Dependency({
            watch: true,
            androidOnly: true,
            check: () => nfc.enabled,
            failInstruction: 'NFC_SETTINGS_DISABLED',
            resolve: {
              action: () => diagnostics.switchToNFCSettings(),
              button: { title: 'OPEN_SETTINGS_SHORT', icon: 'settings-outline' },
            },
          }),
        ],
      }),
    ];
  }

  private get reader(): Reader | undefined {
    return (window as { NfcPlugin?: Reader }).NfcPlugin;
  }

  private startReading(): void {
    this.enableReaderMode();
    this.reader?.addMimeTypeListener(
      '*/*',
      ({ tag }) => this.read(tag),
      () => undefined,
      (error) => this.warn(error),
    );
  }

  /** Enabling it again replaces the one before. */
  private enableReaderMode(): void {
    const { reader } = this;
    if (!reader) return;
    const isLoggedIn = !!optionalService(CURRENT_USER)?.getCurrent();
    const silent = isLoggedIn && optionalService(SCAN_SOUND)?.isScanSoundEnabled() === false;
    const flags = reader.FLAG_READER_NFC_A | (silent ? reader.FLAG_READER_NO_PLATFORM_SOUNDS : 0);
    reader.readerMode(
      flags,
      (tag) => this.read(tag),
      (error) => this.warn(error),
    );
  }

  /** The reader calls from outside Angular's zone. */
  private read(tag: Tag | undefined): void {
    const payload = tag?.ndefMessage?.[0]?.payload;
    if (payload && this.reader) {
      const id = this.reader.bytesToString(payload);
      this.zone.run(() => this.onTagScanned(id));
    }
  }

  private warn(error: unknown): void {
    this.log.warn('NFCService', error);
  }
}

/** Any tag may be an identity card, whose id is as good as a password. The end is enough to tell two tags apart. */
function loggable(id: string): string {
  return `…${id.slice(-2)}`;
}

/** Start-up step. */
export function startTagReader(): void {
  service(Platform).onReady(() => service(NFCService).init());
}
