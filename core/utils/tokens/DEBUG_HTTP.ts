import { InjectionToken } from '@angular/core';
import type { MockedCall } from 'core/utils/http/MockedReplies';
import type { RequestBody } from 'core/utils/http/RequestBody';

/** A canned reply, or what makes one of the body that was sent. */
export type CannedReply = object | ((body: RequestBody | undefined) => object);

export interface MockedRequest {
  response?: CannedReply;
  reject?: CannedReply;
  calls: MockedCall[];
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
