import { Injectable, inject } from '@angular/core';
import { FormFieldChoice } from 'core/module/task/form/field/FormFieldChoice';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import type { FormField } from 'core/module/task/form/field/FormField';
import type { Form } from 'core/module/task/form/Form';
import { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseBroker } from 'core/module/task/form/FormCaseBroker';
import type { FormCaseRecord, FormFieldCaseRecord } from 'core/module/task/form/FormCaseRecord';
import { FormCaseUploadTicketLineSpot, photoMarker } from 'core/module/task/form/FormCaseUploadTicketLineSpot';
import { FormDAO } from 'core/module/task/form/FormDAO';
import { FormFieldCase, type FormValue } from 'core/module/task/form/FormFieldCase';
import { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import { type FormBody, fieldBody } from 'core/module/task/form/formBody';
import * as _ from 'core/utils/_';
import { Image } from 'core/utils/camera/Image';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';

/** The server may have its form already, and the site comes without it. */
interface UnsentPhoto {
  path: string;
  formfieldCaseId?: number;
  /** Of a form that was begun on this phone: the request that creates it, and the field. */
  requestTicket?: RequestTicket;
  fieldId?: number;
}

const PHOTOS = 'photos of forms';

/** Forms that are filled in. */
@Injectable({ providedIn: 'root' })
export class FormCaseDAO extends DAO {
  private readonly broker = inject(FormCaseBroker);
  private readonly forms = inject(FormDAO);
  private readonly queue = inject(SyncService);
  private readonly unsent = inject(UnsentChanges);
  /** The path of the picture that was handed to an upload in this run of the app, by its field. */
  private readonly uploaded = new WeakMap<FormFieldCase, string>();

  createCase(form: Form): FormCase {
    return new FormCase({ form, created: _.isoDate(), fieldCases: (form.fields ?? []).map(emptyCase) });
  }

  /** Without a form it is made of what the record tells of it. */
  map(record: FormCaseRecord, form = this.formOf(record)): FormCase {
    const formCase = this.createCase(form);
    const { id, user, created, formFieldCases = [] } = record;
    Object.assign(formCase, { id, user, created });
    for (const fieldCase of formCase.fieldCases!) {
      const entry = formFieldCases.find((one) => one.id === fieldCase.field?.id);
      if (!entry) continue;
      fieldCase.id = entry.formfieldCaseId;
      fieldCase.value = valueOf(entry, fieldCase.field!);
    }
    return formCase;
  }

  /** One that can be gone on with, also with its photos that the server does not have yet. */
  mapOpen(record: FormCaseRecord, ticket?: RequestTicket): FormCase {
    const formCase = this.map(record);
    const unsent = this.listUnsentPhotos();
    for (const fieldCase of formCase.fieldCases!) {
      const { id, field } = fieldCase;
      const isHere = ({ formfieldCaseId, fieldId, requestTicket }: UnsentPhoto) =>
        requestTicket ? requestTicket.$reqId === ticket?.$reqId && fieldId === field?.id : formfieldCaseId === id;
      const path = unsent.filter(isHere).at(-1)?.path;
      if (!path) continue;
      fieldCase.value = new Image({ path });
      this.uploaded.set(fieldCase, path);
    }
    return formCase;
  }

  listUnsentPhotos(): UnsentPhoto[] {
    return this.unsent.putBack(PHOTOS, [] as UnsentPhoto[]);
  }

  /** A picture that was handed to an upload is left out: the server keeps what it has, or what is on its way. */
  mapOut({ form, templateId, fieldCases = [] }: FormCase): FormBody {
    return {
      formId: form?.id,
      ...(templateId !== undefined && { copyFromJobCaseId: templateId }),
      formFields: (form?.fields ?? []).flatMap((field) => {
        const fieldCase = fieldCases.find((one) => one.field?.$s.h === field.$s.h);
        return fieldCase && !this.isUploaded(fieldCase) ? [fieldBody(field, fieldCase)] : [];
      }),
    };
  }

  /**
   * Sends the new photos, after the body of the form was made. Those of a form that the server does not know yet wait
   * for the request behind the ticket. Resolves when all are in the queue.
   */
  async uploadImageFieldCases(
    { id: formCaseId, fieldCases = [] }: FormCase,
    ticket: RequestTicket | undefined,
  ): Promise<void> {
    const uploads: Promise<unknown>[] = [];
    for (const fieldCase of fieldCases) {
      if (!(fieldCase.field instanceof FormFieldImage) || this.isUploaded(fieldCase)) continue;
      const { id: formfieldCaseId, field } = fieldCase;
      const isKnown = formCaseId !== undefined;
      const uniqueMarker = isKnown ? `photo ${formfieldCaseId}` : photoMarker(field.id, ticket);
      // From the time before the server had the form one may still wait.
      const withdrawEarlier = () => isKnown && ticket && void this.queue.withdraw(photoMarker(field.id, ticket));
      const path = pathOf(fieldCase);
      if (!path) {
        this.uploaded.delete(fieldCase);
        // One that waits would come back to the field that the user has emptied, or filled from a template.
        const isFromTemplate = !!fieldCase.value && fieldCase.templateId !== undefined;
        if (fieldCase.value === null || isFromTemplate) {
          void this.queue.withdraw(uniqueMarker);
          withdrawEarlier();
        }
        continue;
      }
      this.uploaded.set(fieldCase, path);
      const upload = isKnown
        ? this.broker.uploadFormFieldImage(path, { formCaseId, formfieldCaseId, uniqueMarker })
        : new FormCaseUploadTicketLineSpot({ ticket, photo: { id: field.id, value: path } }).onResolve();
      const photo: UnsentPhoto = isKnown
        ? { path, formfieldCaseId }
        : { path, fieldId: field.id, requestTicket: ticket };
      // The older one goes last, so that there always is one. What fails is taken along by the next write.
      uploads.push(
        this.unsent.keep(PHOTOS, photo, upload).then(withdrawEarlier, () => this.uploaded.delete(fieldCase)),
      );
    }
    await Promise.all(uploads);
  }

  /** For a form that is created anew, because the server has refused it: with it went the photos that waited for it. */
  forgetUploads({ fieldCases = [] }: FormCase): void {
    for (const fieldCase of fieldCases) this.uploaded.delete(fieldCase);
  }

  private isUploaded(fieldCase: FormFieldCase): boolean {
    const path = pathOf(fieldCase);
    return !!path && this.uploaded.get(fieldCase) === path;
  }

  private formOf(record: FormCaseRecord): Form {
    return this.forms.map({ ...record, id: record.form_id!, formFields: record.formFieldCases });
  }
}

/** Of a photo that was taken or chosen on this phone. */
function pathOf({ value }: FormFieldCase): string | undefined {
  return value instanceof Image ? value.path : undefined;
}

function emptyCase(field: FormField): FormFieldCase {
  const value =
    field instanceof FormFieldChoice
      ? field.options.map((fieldOption) => new FormFieldOptionCase({ fieldOption }))
      : undefined;
  return new FormFieldCase({ field, value });
}

function valueOf({ type, value, options }: FormFieldCaseRecord, field: FormField): FormValue | undefined {
  if (options && field instanceof FormFieldChoice) {
    return options.map(({ type: kind, value: text, checked }, index) => {
      const answer = kind === 'simple' ? checked : checked && text ? text : undefined;
      return new FormFieldOptionCase({ value: answer, fieldOption: field.options[index] });
    });
  }
  if (type !== 'Image' || !value) return value ?? undefined;
  const picture = String(value);
  return new Image(picture.includes('https://') ? { aws: picture } : { base64: picture });
}
