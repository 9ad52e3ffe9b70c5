import { Injectable, inject } from '@angular/core';
import { debugObject } from 'core/module/debug/debugObject';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { isEnvelope } from 'core/utils/http/Envelope';
import { Http } from 'core/utils/http/Http';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { Platform } from 'core/utils/platform/Platform';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { UpdateManager } from 'core/utils/update/UpdateManager';

const PAUSE_MS = 2000;
const MARKER = 'DEBUG_INJECTS';

/** Takes commands from the developers' server, which holds each request until it has one for this phone. */
@Injectable({ providedIn: 'root' })
export class DebugRequestInjector {
  private readonly config = inject(Config);
  private readonly http = inject(Http);
  private readonly platform = inject(Platform);
  private readonly screen = inject(ScreenWatcher);
  private readonly time = inject(Time);
  private readonly updates = inject(UpdateManager);

  async init(): Promise<void> {
    if (!this.server) return;
    try {
      await this.time.wait(() => debugObject()?.inject);
    } catch {
      return; // no developer tools on this page
    }
    while (this.server) {
      await this.poll(this.server);
      await this.screen.waitForActivation(MARKER);
    }
  }

  private get server(): string | undefined {
    return this.platform.isDevice ? this.config.stage.dev.http.url.injects : undefined;
  }

  private async poll(server: string): Promise<void> {
    const id = encodeURIComponent(window.device?.uuid ?? '');
    try {
      const { data } = await this.http.get(`${server}debug/injects?id=${id}`, { isAutomated: true });
      // Somebody else on the way answers at once, again and again.
      if (!isEnvelope(data)) await this.time.delay(PAUSE_MS);
      else if (data.result === 'update') this.updates.check();
    } catch (failure) {
      const isHeldTooLong = failure instanceof HTTPReject && failure.timedOut;
      if (!isHeldTooLong) await this.time.delay(PAUSE_MS);
    }
  }
}

/** Start-up step. */
export function startDeveloperCommands(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.APP_LOADED, () => void service(DebugRequestInjector).init());
}
