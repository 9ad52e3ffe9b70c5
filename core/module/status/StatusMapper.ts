import { Injectable } from '@angular/core';
import { Status, StatusValue } from 'core/module/status/Status';

/** What the server sends: a text such as "DUE", or a record with that text as its label. */
export type RawStatus = string | { label?: string | null } | null | undefined;

const byServerName: Readonly<Record<string, StatusValue>> = {
  ...Status,
  DUE: Status.NOT_STARTED,
  DONE: Status.FINISHED,
  ACCEPTED: Status.APPROVED,
};

/** Translates the server's words for a status into ours. */
@Injectable({ providedIn: 'root' })
export class StatusMapper {
  readonly STATUS = Status;

  map(status: RawStatus): StatusValue | undefined {
    const name = typeof status === 'object' ? status?.label : status;
    return typeof name === 'string' && Object.hasOwn(byServerName, name) ? byServerName[name] : undefined;
  }
}
