import { InjectionToken, ProviderToken } from '@angular/core';

/** Services by the names under which developers find them: the production build renames all classes. */
export const DEVELOPER_SERVICES = new InjectionToken<Readonly<Record<string, ProviderToken<unknown>>>>(
  'services for developers',
);
