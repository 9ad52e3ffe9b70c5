import { ErrorHandler, Injectable, NgZone, inject } from '@angular/core';
import { service } from 'core/utils/service';

type Listener = () => unknown;

declare global {
  interface Window {
    /** The phone's bridge; a desktop browser has none. */
    cordova?: unknown;
    device?: PhoneDevice;
  }
}

/** What the phone tells about itself, once it is ready. */
export interface PhoneDevice {
  isVirtual?: boolean;
  manufacturer?: string;
  model?: string;
  platform?: string;
  serial?: string;
  uuid?: string;
  version?: string;
  cordova?: string;
}

const APPLE = /iPad|iPhone|Macintosh|Mac OS|MacIntel|MacPPC|Mac68K/i;

/** Where the app runs, and the phone's signals: ready, pause, resume. */
@Injectable({ providedIn: 'root' })
export class Platform {
  readonly isDevice = !!window.cordova;
  readonly isBrowser = !this.isDevice;
  readonly isIOS = this.isDevice && APPLE.test(navigator.userAgent);
  readonly isAndroid = this.isDevice && !this.isIOS;
  /** The user had left before the app could hear of it. */
  readonly hasStartedUnseen = this.isDevice && document.hidden;
  /** Of the operating system; on a phone known when it is ready. */
  version?: string = this.isBrowser ? '7.0' : undefined;
  majorVersion?: number = this.isBrowser ? 7 : undefined;

  private readonly zone = inject(NgZone);
  private isReady = false;
  private waiting: Listener[] = [];
  private readonly whenReady = new Promise<void>((resolve) => this.waiting.push(resolve));

  constructor() {
    // A browser is ready at once, yet after the start-up steps that run now: the same order as on a phone.
    if (this.isBrowser) queueMicrotask(() => this.becomeReady());
    else this.listen('deviceready', () => this.becomeReady());
  }

  ready(): Promise<void> {
    return this.whenReady;
  }

  /** Runs callbacks in the order in which they were registered; at once when the phone is ready already. */
  onReady(callback: Listener): void {
    if (this.isReady) this.run(callback);
    else this.waiting.push(callback);
  }

  /** The app goes to the background. Gives the function that ends the registration. */
  onPause(callback: Listener): () => void {
    return this.listen('pause', callback);
  }

  /** The event may carry what another app, such as the camera, had to tell while this one was not running. */
  onResume(callback: (event: Event) => unknown): () => void {
    return this.listen('resume', callback);
  }

  /** The bridge calls from outside Angular's zone; here its events come inside. */
  private listen(event: string, callback: (event: Event) => unknown): () => void {
    if (this.isBrowser) return () => undefined;
    const listener = (told: Event) => this.zone.run(() => this.run(() => callback(told)));
    document.addEventListener(event, listener);
    return () => document.removeEventListener(event, listener);
  }

  private becomeReady(): void {
    if (this.isDevice) {
      this.version = window.device?.version;
      this.majorVersion = Number.parseInt(this.version ?? '', 10) || undefined;
    }
    this.isReady = true;
    const callbacks = this.waiting;
    this.waiting = [];
    for (const callback of callbacks) this.run(callback);
  }

  /** One feature that fails must not keep the others from starting. */
  private run(callback: Listener): void {
    try {
      callback();
    } catch (error) {
      service(ErrorHandler).handleError(error);
    }
  }
}
