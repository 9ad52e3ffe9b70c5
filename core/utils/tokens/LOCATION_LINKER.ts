import { InjectionToken } from '@angular/core';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';

/** `HTTPLocationLinker`: holds a request back in the queue until it has a position. */
export const LOCATION_LINKER = new InjectionToken<{
  hold(request: HTTPRequest): void;
  link(request: HTTPRequest): Promise<void>;
}>('HTTPLocationLinker');
