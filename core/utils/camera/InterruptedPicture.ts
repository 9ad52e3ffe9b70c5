import { Injectable, inject } from '@angular/core';
import { splitPath } from 'core/utils/helpers/texts';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

interface ResumeEvent extends Event {
  pendingResult?: { pluginServiceName?: string; pluginStatus?: string; result?: unknown };
}

const LONGEST_WAIT_MS = 1000;
const FRESH_MS = 60_000;
/** September 2021. Smaller numbers in file names are no times. */
const EARLIEST_TIME = 1_630_000_000_000;

/**
 * Android may end the app while the camera is open. It hands over the picture when the app runs again, which is before
 * any screen can ask for it.
 */
@Injectable({ providedIn: 'root' })
export class InterruptedPicture {
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  private found?: Promise<string | undefined>;
  private arrivedAt = 0;
  private arrive!: (path: string) => void;
  private readonly arrived = new Promise<string>((resolve) => (this.arrive = resolve));
  private readonly stopListening = inject(Platform).onResume((event) => this.onResume(event));

  /** The same for everybody who asks, until it has found its place. */
  find(): Promise<string | undefined> {
    return (this.found ??= this.wait());
  }

  forget(): void {
    this.found = Promise.resolve(undefined);
  }

  private async wait(): Promise<string | undefined> {
    const path = await Promise.race([this.arrived, this.time.delay(LONGEST_WAIT_MS)]);
    this.stopListening();
    if (!path) return undefined;
    const takenAt = timeInName(path) ?? this.arrivedAt;
    // The app may have asked its user something before it came back to his work.
    if (this.arrivedAt - takenAt > FRESH_MS) {
      this.log.warn(`Image too old, ignoring: ${takenAt}`);
      return undefined;
    }
    this.log.file.info(`Found cached image: ${path}`);
    return path;
  }

  private onResume({ pendingResult }: ResumeEvent): void {
    const { pluginServiceName, pluginStatus = 'OK', result } = pendingResult ?? {};
    // A camera that was closed without a picture gives its reason in the place of the address.
    if (pluginServiceName !== 'Camera' || pluginStatus !== 'OK' || typeof result !== 'string') return;
    this.arrivedAt = Date.now();
    this.arrive(result);
  }
}

/** Cameras name their files by the time. */
function timeInName(path: string): number | undefined {
  const name = splitPath(path).name.replaceAll('.jpg', '');
  const time = name.trim() ? Math.trunc(Number(name)) : NaN;
  return time > EARLIEST_TIME && Number.isFinite(time) ? time : undefined;
}

/** Start-up step. */
export function startPictureDelivery(): void {
  service(InterruptedPicture);
}
