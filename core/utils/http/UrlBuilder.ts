import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';

export type RouteParameters = Record<string, string | number | boolean | null | undefined>;

/** Makes the full address of a server route such as "zone/{zoneId}". */
@Injectable({ providedIn: 'root' })
export class UrlBuilder {
  private readonly config = inject(Config);

  /** Values go into the address as they are; a placeholder without a value stays. */
  get(route: string, parameters?: RouteParameters | null): string {
    const url = `${this.config.stage.api}${route}`.replace(/([^:])\/{2,}/g, '$1/');
    if (!parameters) return url;
    return url.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
      const value = Object.hasOwn(parameters, name) ? parameters[name] : undefined;
      return String(value ?? placeholder);
    });
  }
}
