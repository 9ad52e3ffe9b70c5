import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, cloudOutline, cloudUploadOutline } from 'ionicons/icons';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ checkmarkCircleOutline, cloudOutline, cloudUploadOutline });

/** A row as it is stored, or the very request that is being sent. */
type ListedRequest = Awaited<ReturnType<SyncService['getQueuedRequests']>>[number] | HTTPRequest;

const RELOAD_MS = 100;
/** One or two failures are everyday life on a phone. */
const WORTH_TELLING = 2;

/** What still waits for the server. */
@Component({
  selector: 'sync',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './SyncList.html',
  styleUrl: './SyncList.scss',
})
export class SyncList implements OnDestroy {
  requests: ListedRequest[] = [];
  private readonly hooks = inject(HookService);
  private readonly queue = inject(SyncService);
  private readonly time = inject(Time);
  private readonly deregister: () => void;

  constructor() {
    const { OFFLINE_REQUEST_ADDED, OFFLINE_REQUEST_SYNC, OFFLINE_REQUEST_SYNCED } = this.hooks.HOOK;
    this.deregister = _.hooks([
      this.hooks.register(OFFLINE_REQUEST_ADDED, () => this.reload()),
      this.hooks.register(OFFLINE_REQUEST_SYNCED, () => this.reload()),
      this.hooks.register(OFFLINE_REQUEST_SYNC, (request: HTTPRequest) => this.replace(request)),
    ]);
    void this.load();
  }

  ngOnDestroy(): void {
    this.deregister();
  }

  /** The first try, as the user reads a time. */
  firstTry({ options }: ListedRequest): string {
    return (options?.firstTryTimestamp && _.dateTimeString(new Date(options.firstTryTimestamp))) || '';
  }

  hasFailed({ options, resyncOnce, synchronizing }: ListedRequest): boolean {
    return (options?.failCount ?? 0) > WORTH_TELLING && !resyncOnce && !synchronizing;
  }

  tryAgain(request: ListedRequest): void {
    request.resyncOnce = true;
    void this.queue.forceRequestSync(request);
  }

  private async reload(): Promise<void> {
    await this.time.delay(RELOAD_MS);
    await this.load();
  }

  /** After a logout there is no queue, and nothing to list. */
  private async load(): Promise<void> {
    this.requests = await this.queue.getQueuedRequests().catch(() => []);
  }

  private replace(request: HTTPRequest): void {
    this.requests = this.requests.map((listed) => (listed.$s.h === request.$s.h ? request : listed));
  }
}
