import { Injectable, inject } from '@angular/core';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { type UnknownTag, UnknownTags } from 'core/module/scannable/checkpoint/tag/UnknownTags';
import { Key } from 'core/module/scannable/key/Key';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import type { Scanner } from 'core/module/scannable/Scanner';
import { WorkTimeTrackService } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackService';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { HookService } from 'core/utils/HookService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { LogoutSyncPrompt } from 'core/utils/sync/dialog/LogoutSyncPrompt';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { escapeHtml, type KeyOrText } from 'core/utils/translation/translate';
import type { KeyWithParams } from 'core/utils/translation/translateSettings';

const LOGOUT_DELAY_MS = 500;
/**
 * Only with the server's answer a tag starts the work time, logs out or leads on, and in a cellar that takes a while. Who
 * does not want to wait aborts: his scan counts all the same.
 */
const LOOK_UP_MS = 15_000;

/** What the server says about tags that are no checkpoints of this user. Any other failure says nothing of the tag. */
const REFUSALS: Partial<Record<string, KeyOrText>> = {
  REQUESTED_NOT_FOUND: 'TAG_HAS_NO_PARENT_OBJECT_INFO',
  NOT_ALLOWED: 'NFC_TAG_NOT_VISIBLE',
};

/** Turns a tag that is held to the phone into work. On tour the tour does so. */
@Injectable({ providedIn: 'root' })
export class NFCScanner implements Scanner {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly hooks = inject(HookService);
  private readonly keys = inject(KeyDAO);
  private readonly keyScanner = inject(KeyScanner);
  private readonly locker = inject(AsyncActionLocker);
  private readonly log = inject(Log);
  private readonly login = inject(CurrentLogin);
  private readonly logoutPrompt = inject(LogoutSyncPrompt);
  private readonly popups = inject(PopupService);
  private readonly scannables = inject(ScannableDAO);
  private readonly siteTimes = inject(ZoneTimeTrackDAO);
  private readonly siteTime = inject(ZoneTimeTrackService);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly unknownTags = inject(UnknownTags);
  private readonly workTime = inject(WorkTimeTrackService);
  private readonly zones = inject(ZoneDAO);
  private readonly zoneService = inject(ZoneService);
  private clean: (() => void)[] = [];

  startListening(): void {
    this.stopListening();
    const onScan = (tagId?: string) => {
      if (!tagId || !this.isMine()) return;
      this.onScan(tagId).catch((error: unknown) => void this.log.warn('The scan came to an end', error));
    };
    this.clean = [this.hooks.register(this.hooks.HOOK.NFC_SCAN, onScan)];
  }

  stopListening(): void {
    for (const step of this.clean.splice(0)) step();
  }

  async onScan(tagId: string): Promise<void> {
    const tags = this.zones.getCurrent()?.checkpoints.filter((checkpoint) => checkpoint instanceof Tag);
    const here = tags?.find(({ classifier }) => classifier === tagId);
    if (here) return this.handleTag(here);
    const login = this.login.id;
    const read = this.unknownTags.keep(tagId);
    // The locker keeps the failure of a look-up to itself when the next one has begun: the scan counts all the same.
    let failure: unknown;
    const lookUp = (canceller: Promise<void>) =>
      this.scannables.get(tagId, Promise.race([canceller, this.time.delay(LOOK_UP_MS)])).catch((error: unknown) => {
        failure = error;
        throw error;
      });
    const options = { showToastOnLostConnection: true, stopProgressOnSuccess: true };
    const scannable = await this.locker.load(lookUp, options).catch(() => undefined);
    if (login !== this.login.id) return; // it waits for the next login of its user
    if (failure) return this.handleFailure(read, failure);
    if (scannable instanceof Tag) return this.handleTag(scannable, read);
    this.unknownTags.forget(read);
    if (scannable) this.openOther(scannable);
    else this.refuse('TAG_HAS_NO_PARENT_OBJECT_INFO', tagId);
  }

  /** Other screens make use of tags themselves. */
  private isMine(): boolean {
    const isOthers = [State.ADMIN, State.ZONE_TOUR].some((screen) => this.states.isChildStateOf(screen));
    return this.states.isLoggedIn() && !isOthers;
  }

  /** No scan is lost because the server could not be asked about its tag. */
  private async handleFailure(read: UnknownTag, error: unknown): Promise<void> {
    const refusal = REFUSALS[(error instanceof HTTPReject && error.stack) || ''];
    const key = this.keys.findKeyByTagId(read.tagId);
    if (!refusal && !key) {
      await this.unknownTags.queue(read);
      this.toasts.showLongToast('SCAN_SYNC_INFO');
      return;
    }
    this.unknownTags.forget(read);
    if (refusal) this.refuse(refusal, read.tagId);
    else this.keyScanner.open(key!);
  }

  private refuse(reason: KeyOrText, tagId: string): void {
    const templateI18nParam: KeyWithParams = [reason, { tagId: escapeHtml(tagId) }];
    void this.popups.create({ isAlert: true, titleI18n: 'WARNING', templateI18nParam });
  }

  private openOther(scannable: Scannable): void {
    if (scannable instanceof AccessCard) this.toasts.showLongToast('TAG_IS_ACCESS_CARD');
    else if (scannable instanceof Key || scannable instanceof KeyRing) this.keyScanner.open(scannable as KeyRecord);
  }

  private async handleTag(tag: Tag, read?: UnknownTag): Promise<void> {
    try {
      this.workTime.manageByCheckPoint(tag);
    } catch (error) {
      this.log.error('The work time did not follow the checkpoint', error);
    }
    const scan = await this.checkpoints.scan(tag, read?.readAt);
    if (read) this.unknownTags.forget(read);
    const i18nParam = { name: tag.name || tag.classifier };
    if (scan.isStored()) this.toasts.showShortToast('CHECKPOINT_SCANNED_DETAILED', { i18nParam });
    if (tag.functions.logout) await this.logout(tag);
    else await this.zoneService.jumpByCheckPoint(tag);
  }

  private async logout(tag: Tag): Promise<void> {
    const { start, stop } = tag.zoneTimeTrack;
    if ((start || stop) && !(await this.clockSiteTime(tag))) return;
    if (!start && !stop) await this.time.delay(LOGOUT_DELAY_MS);
    if (!this.states.isLoggedIn()) return;
    this.toasts.showLongToast('CP_LOGOUT');
    await this.logoutPrompt.logout();
  }

  /** Nobody is logged out whose time on site could not be clocked. */
  private async clockSiteTime(tag: Tag): Promise<boolean> {
    const place = tag.parent ?? {};
    const isHere = this.zones.getCurrent()?.id === place.id;
    // The server may not have heard yet what was clocked here.
    const isKnown =
      isHere ||
      (await this.locker.load(
        async (canceller) => {
          // The site comes last: whoever can not be logged out stays where he is.
          const running = await this.siteTimes.get(place, canceller);
          service(IncidentExit).keep(); // it belongs to the site that is left now
          const zone = await this.zones.get(place, canceller);
          zone.timeTrack = running;
          return true;
        },
        { showToastOnLostConnection: true, stopProgressOnSuccess: true },
      ));
    if (isKnown) this.siteTime.manageByCheckPoint(tag);
    return !!isKnown;
  }
}
