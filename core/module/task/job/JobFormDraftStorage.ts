import type { FormEdits } from 'core/module/task/form/FormCase';
import type { JobCase } from 'core/module/task/job/JobCase';
import { service } from 'core/utils/service';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Serializer } from 'core/utils/storage/Serializer';

interface Draft {
  of: string;
  edits: FormEdits;
}

/** What a user had entered in the form of a job and not saved when his session ended. */
export class JobFormDraftStorage extends DraftStorage<Draft> {
  constructor(userId?: number) {
    super('job_form', userId);
  }

  keep(jobCase: JobCase, keptAt?: number): void {
    const of = nameOf(jobCase);
    if (of && jobCase.formCase?.isEdited()) this.store({ of, edits: jobCase.formCase.edits() }, keptAt);
  }

  take(jobCase: JobCase): FormEdits | undefined {
    const draft = this.fetch(({ of }) => of === nameOf(jobCase));
    return draft && (service(Serializer).deserialize(draft.edits) as FormEdits);
  }
}

/** The same form of the same job. What was begun here and saved once gets its name from the server. */
function nameOf({ id, requestTicket, task, parent, formCase }: JobCase): string | undefined {
  if (id === undefined && requestTicket) return undefined;
  const place = id === undefined ? `job ${task?.id} at ${parent?.id}` : `case ${id}`;
  return `${place}: ${formCase?.layout}`;
}
