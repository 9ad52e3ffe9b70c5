import { Injector, ProviderToken } from '@angular/core';

type Source = Pick<Injector, 'get'>;

let source: Source | undefined;

/** Tells where services are looked up: the app's injector, or the test bed's. */
export function useInjector(injector: Source | undefined): void {
  source = injector;
}

/** Looks a service up at the moment it is needed, so that services and data classes may need each other. */
export function service<T>(token: ProviderToken<T>): T {
  if (!source) throw new Error('No injector yet: services exist once the app has started');
  return source.get(token);
}

/** Like `service`, for whatever also works without: null before the start and when nobody provides it. */
export function optionalService<T>(token: ProviderToken<T>): T | null {
  return source?.get(token, null, { optional: true }) ?? null;
}
