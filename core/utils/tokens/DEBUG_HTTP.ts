import { InjectionToken } from '@angular/core';
import type { RequestBody } from 'core/utils/http/RequestBody';
import type { RequestCall } from 'core/utils/http/RequestCall';

/** A canned reply, or what makes one of the body that was sent. */
export type CannedReply = object | ((body: RequestBody | undefined) => object);

export interface MockedRequest {
  response?: CannedReply;
  reject?: CannedReply;
  calls: RequestCall[];
}

/** The developer tools' table of requests that are answered on the phone, or by another server. */
export interface DebugHTTP {
  mocks: MockedRequest[];
  getMock(url: string, method: string): MockedRequest | undefined;
  /** Takes the place of the API's base address. */
  url?: string;
  /** Only for addresses that contain this text. */
  urlFilter?: string;
}

export const DEBUG_HTTP = new InjectionToken<DebugHTTP>('debug http');
