import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { optionalService } from 'core/utils/service';
import { DEBUG_HTTP } from 'core/utils/tokens/DEBUG_HTTP';

/** Knows the addresses that may see the session's token. */
@Injectable({ providedIn: 'root' })
export class OwnServer {
  private readonly config = inject(Config);

  owns(url: string | undefined): boolean {
    const bases = [this.config.stage.api, optionalService(DEBUG_HTTP)?.url];
    return bases.some((base) => !!base && isBelow(url, base));
  }
}

/** Compares parsed addresses: "https://api.example.com.elsewhere.org" only begins like the server's. */
function isBelow(url: string | undefined, base: string): boolean {
  if (!url || !URL.canParse(url) || !URL.canParse(base)) return false;
  const [asked, own] = [new URL(url), new URL(base)];
  return asked.origin === own.origin && `${asked.pathname}/`.startsWith(own.pathname.replace(/\/*$/, '/'));
}
