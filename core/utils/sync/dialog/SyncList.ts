import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, cloudOutline, cloudUploadOutline } from 'ionicons/icons';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { Observer } from 'core/utils/model/Observer';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ checkmarkCircleOutline, cloudOutline, cloudUploadOutline });

/** A row as it is stored, or the very request that is being sent. */
type ListedRequest = StoredRequest | HTTPRequest;

const RELOAD_MS = 100;
/** One or two failures are everyday life on a phone. */
const WORTH_TELLING = 2;

/** What still waits for the server. */
@Component({
  selector: 'sync',
  imports: [EmptyList, IonButton, IonIcon, TranslatePipe],
  templateUrl: './SyncList.html',
  styleUrl: './SyncList.scss',
})
export class SyncList implements OnDestroy {
  requests: ListedRequest[] = [];
  private readonly queue = inject(SyncService);
  private readonly time = inject(Time);
  private readonly observer = new Observer({ notify: () => void this.reload() });
  private readonly deregister: () => void;
  private sending?: HTTPRequest;
  private isReloading = false;

  constructor() {
    const hooks = inject(HookService);
    this.queue.addObserver(this.observer);
    this.deregister = hooks.register(hooks.HOOK.OFFLINE_REQUEST_SYNC, (request: HTTPRequest) => {
      this.sending = request;
      this.requests = this.requests.map((listed) => this.current(listed));
    });
    void this.load();
  }

  ngOnDestroy(): void {
    this.queue.removeObserver(this.observer);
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

  /** Once for all that changes within a moment. */
  private async reload(): Promise<void> {
    if (this.isReloading) return;
    this.isReloading = true;
    await this.time.delay(RELOAD_MS);
    this.isReloading = false;
    await this.load();
  }

  /** After a logout there is no queue, and nothing to list. */
  private async load(): Promise<void> {
    const stored = await this.queue.getQueuedRequests().catch(() => []);
    // What the app sends by itself has no name, and means nothing to the user.
    this.requests = stored.filter(({ options }) => options?.description?.type).map((listed) => this.current(listed));
  }

  /** The request on its way tells more than what is stored of it. */
  private current(listed: ListedRequest): ListedRequest {
    return this.sending?.$s.h === listed.$s.h ? this.sending : listed;
  }
}
