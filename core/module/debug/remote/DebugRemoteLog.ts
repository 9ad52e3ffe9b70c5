import { Injectable, NgZone, inject } from '@angular/core';
import type {} from 'zone.js';
import { Config } from 'core/utils/config/Config';
import { Http } from 'core/utils/http/Http';
import { Compressor } from 'core/utils/log/Compressor';
import { maskSecrets } from 'core/utils/log/maskSecrets';
import { Platform } from 'core/utils/platform/Platform';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';

const LEVELS = ['debug', 'log', 'info', 'warn', 'error'] as const;
type Level = (typeof LEVELS)[number];

const MIRRORING = 'sends a line of the console';

/** Shows the console of a phone to developers who do not have it at hand. */
@Injectable({ providedIn: 'root' })
export class DebugRemoteLog {
  private readonly compressor = inject(Compressor);
  private readonly config = inject(Config);
  private readonly http = inject(Http);
  private readonly platform = inject(Platform);
  private readonly zone = inject(NgZone);

  /** Until the page is loaded anew. */
  init(): void {
    const { enabled, types } = this.config.stage.dev.remoteLog;
    if (!this.platform.isDevice || !enabled) return;
    for (const level of LEVELS) if (types.includes(level)) this.mirror(level);
  }

  private mirror(level: Level): void {
    const print = console[level].bind(console) as (...parts: unknown[]) => void;
    console[level] = (...parts: unknown[]) => {
      // What the app writes while it sends a line would be the next line, without end.
      if (!Zone.current.get(MIRRORING)) this.send(level, parts);
      print(...parts);
    };
  }

  private send(type: Level, parts: unknown[]): void {
    const server = this.config.stage.dev.http.url.injects;
    if (!server) return;
    const message = parts.map((part) => this.textOf(part)).join('\n');
    const post = () => this.http.post(`${server}debug/log`, { type, message }, { isAutomated: true });
    this.zone.run(
      () =>
        Zone.current
          .fork({ name: MIRRORING, properties: { [MIRRORING]: true } })
          .run(() => void post().catch(() => undefined)), // the phone's own console has the line
    );
  }

  private textOf(part: unknown): string {
    if (typeof part === 'string') return maskSecrets(part);
    if (typeof part === 'number' || typeof part === 'boolean') return String(part);
    try {
      return this.compressor.compress(part instanceof Error ? part : withoutSecrets(part));
    } catch {
      return '(not readable)'; // the window of another page, for one; who writes a line must not fail for that
    }
  }
}
