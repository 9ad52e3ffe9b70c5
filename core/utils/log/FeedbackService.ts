import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { PlatformInfo } from 'core/utils/log/PlatformInfo';
import { service } from 'core/utils/service';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import { CoolDownService } from 'core/utils/time/CoolDownService';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';
import type { ErrorReports } from 'core/utils/tokens/FEEDBACK';
import { FEEDBACK_REQUESTS } from 'core/utils/tokens/FEEDBACK_REQUESTS';

const LONGEST_REPORT = 5000;
const LAST_ENTRIES_MS = 200;
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** What becomes of a queued request that the server could not take at once. */
export interface RequestReport {
  url?: string;
  reqId?: string;
  method?: string;
  [detail: string]: unknown;
}

/** The only way in which reports and feedback leave the phone. */
@Injectable({ providedIn: 'root' })
export class FeedbackService implements ErrorReports {
  private readonly config = inject(Config);
  private readonly coolDown = inject(CoolDownService);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(PlatformInfo);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);

  /** An error, with what the log holds of the time before it. */
  sendStack(text?: string): void {
    if (!text) return;
    const { allowSpam } = this.config.stage.dev.teams;
    if (allowSpam) this.coolDown.addCoolDownConfig('errorStack', 20 * MINUTE, 5, MINUTE);
    else this.coolDown.addCoolDownConfig('errorStack', 3 * HOUR, 2, 3 * MINUTE);
    const isSent = this.report('errorStack', `${this.platform.getInfo()}\n\n${_.trimString(text, LONGEST_REPORT)}`);
    if (isSent && allowSpam) this.toasts.showLongToast('Fehler aufgetreten. Siehe Teams Fehler-Channel.');
  }

  sendFailedRequest(report?: RequestReport): void {
    this.reportRequest('requestStack', 'FAILED REQUEST', report);
  }

  sendSuccessfulRequest(report?: RequestReport): void {
    this.reportRequest('responseStack', 'FAILED REQUEST RECOVERED', report);
  }

  /** Gives whether it is safe: in the queue or at the server. The user is told, unless the server had asked for it. */
  async sendFeedback(message: string, withLog: boolean, automated = false): Promise<boolean> {
    if (automated) this.log.file.info('Feedback requested.');
    const archivePath = withLog ? await this.exportLog(automated) : undefined;
    const remark = !withLog ? ' (ohne Logdatei)' : archivePath ? '' : ' (Datei-Upload abgebrochen)';
    const report = `${this.platform.getInfo()}${remark}\n\n${message}`;
    try {
      await service(FEEDBACK_REQUESTS).sendFeedback({ message, report, archivePath, isRequested: automated });
    } catch (error) {
      if (!automated) this.toasts.showLongToast('NO_CONNECTION');
      this.warn(error);
      return false;
    }
    if (!automated && (archivePath || !withLog)) this.toasts.showShortToast('THANKS_FOR_FEEDBACK');
    return true;
  }

  /** Nothing when it failed or was stopped: the message goes without it. */
  private async exportLog(automated: boolean): Promise<string | undefined> {
    try {
      this.hooks.execute(this.hooks.HOOK.LOGFILE_UPLOAD);
      await this.time.delay(LAST_ENTRIES_MS);
      return await (automated ? this.log.zipLog() : this.log.zipLogAnimated());
    } catch (error) {
      this.warn(error);
      return undefined;
    }
  }

  private reportRequest(limit: string, title: string, report?: RequestReport): void {
    if (!report || !service(CURRENT_USER).getCurrent()) return;
    this.coolDown.addCoolDownConfig(limit, 5 * HOUR, 3, MINUTE);
    const details = _.trimString(CircularJSON.stringify(report), LONGEST_REPORT);
    this.report(limit, `${title} (${this.platform.getInfo()})\n\n${details}\n`);
  }

  /** False when there were too many reports lately. */
  private report(limit: string, text: string): boolean {
    if (this.coolDown.isCooling(limit)) return false;
    service(FEEDBACK_REQUESTS)
      .sendStack(text)
      .catch((error: unknown) => this.warn(error));
    return true;
  }

  private warn(error: unknown): void {
    this.log.warn(`FeedbackService - ${String((error as Partial<Error> | undefined)?.message ?? error)}`);
  }
}

/** Start-up step: the server may ask for this phone's log. */
export function startRequestedFeedback(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => {
    const isRequested = service(DEVICE_SETTINGS).getSettings()?.feedbackRequested;
    if (isRequested) void service(FeedbackService).sendFeedback('Angefordert vom Portal', true, true);
  });
}
