import type { FormCase, FormEdits } from 'core/module/task/form/FormCase';
import type { JobCase } from 'core/module/task/job/JobCase';
import { service } from 'core/utils/service';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Serializer } from 'core/utils/storage/Serializer';
import { RequestTicket } from 'core/utils/sync/RequestTicket';

interface Draft {
  of: string;
  edits: FormEdits;
  /** What the form held before. */
  before: FormCase['backup'];
  /** Of a new form: the queue may have it already. */
  requestId?: string;
  /** The request that creates a form which was begun on this phone and saved before. */
  $reqId?: string;
}

/** What a user had entered in the form of a job and not saved when his session ended. */
export class JobFormDraftStorage extends DraftStorage<Draft> {
  constructor(userId?: number) {
    super('job_form', userId);
  }

  keep(jobCase: JobCase, keptAt?: number): void {
    const { formCase, requestId, requestTicket } = jobCase;
    if (!formCase?.isEdited()) return;
    const { backup: before } = formCase;
    const of = nameOf(jobCase);
    this.store({ of, edits: formCase.edits(), before, requestId, $reqId: requestTicket?.$reqId }, keptAt);
  }

  take(jobCase: JobCase): Draft | undefined {
    const draft = this.fetch(({ of }) => of === nameOf(jobCase));
    return draft && (service(Serializer).deserialize(draft) as Draft);
  }

  /** By its reply the form is known again when it comes from the server. */
  get creation(): RequestTicket | undefined {
    const { $reqId } = this.read() ?? {};
    return $reqId ? new RequestTicket({ $reqId }) : undefined;
  }
}

/** The same form of the same job. */
function nameOf({ id, requestTicket, task, parent, formCase }: JobCase): string {
  const place = id === undefined ? `job ${task?.id} at ${parent?.id}` : `case ${id}`;
  return `${requestTicket?.$reqId ?? place}: ${formCase?.layout}`;
}
