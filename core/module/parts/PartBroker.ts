/*
 * Requests for the parts of a record, built from its route and the name of the part. Reading is a
 * direct GET that can be cancelled, while a photo is handed over as an offline request and
 * answered with a ticket.
 */
import { Injectable } from '@angular/core';
import type { ChangeRecord } from 'core/module/changes/HistoryMapper';
import type { CommentRecord } from 'core/module/comments/CommentsMapper';
import type { AttachmentRecord } from 'core/module/file/FileRecord';
import { photoName } from 'core/utils/camera/photoName';
import { Broker } from 'core/utils/http/Broker';
import type { RequestDescription } from 'core/utils/http/HTTPReqOptions';
import { Priority } from 'core/utils/Priority';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** As the server sends them. */
export interface PartRecords {
  comments: CommentRecord[];
  files: AttachmentRecord[];
  changes: ChangeRecord[];
}

/** `place` leads to what the parts belong to: "case/7", "case/7/job/12", "absence/3". */
@Injectable({ providedIn: 'root' })
export class PartBroker extends Broker {
  /**
   * "case/7" and "comments" become `case/7/comments`. The reply stays `unknown` because its shape
   * depends on the part; `PartsDAO.mapPart` casts it.
   */
  getPart(place: string, part: string, isAutomated: boolean, canceller?: PromiseLike<unknown>): Promise<unknown> {
    return this.httpGet(`${place}/${part}`, { isAutomated, canceller });
  }

  /** A photo, by its path on the phone. */
  uploadImage(place: string, file: string, description: RequestDescription): Promise<RequestTicket> {
    // `PartsDAO` recognises a sent photo by the ending `/files` of its URL and then reloads the
    // list, so the two must change together.
    return this.httpPost(`${place}/files`, {
      data: { file },
      offline: true,
      matter: null,
      priority: Priority.LOW,
      description,
      fileName: photoName(),
      uploadLocale: 'UPLOADING_FILE',
    });
  }
}
