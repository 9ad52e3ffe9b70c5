import { InjectionToken } from '@angular/core';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { RequestBody } from 'core/utils/http/RequestBody';

/** `FileUploadService`: transfers a file of the phone, with the other fields of the body beside it. */
export const FILE_UPLOAD = new InjectionToken<{
  uploadFile(url: string, payload: RequestBody, options: HTTPReqOptions): Promise<HTTPResponse | undefined>;
}>('FileUploadService');
