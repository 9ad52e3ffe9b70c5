import { Injectable, inject } from '@angular/core';
import { FormFieldChoice } from 'core/module/task/form/field/FormFieldChoice';
import type { FormField } from 'core/module/task/form/field/FormField';
import type { Form } from 'core/module/task/form/Form';
import { FormCase } from 'core/module/task/form/FormCase';
import type { FormCaseRecord, FormFieldCaseRecord } from 'core/module/task/form/FormCaseRecord';
import { FormDAO } from 'core/module/task/form/FormDAO';
import { FormFieldCase, type FormValue } from 'core/module/task/form/FormFieldCase';
import { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import * as _ from 'core/utils/_';
import { Image } from 'core/utils/camera/Image';
import { DAO } from 'core/utils/http/DAO';

/** Forms that are filled in. */
@Injectable({ providedIn: 'root' })
export class FormCaseDAO extends DAO {
  private readonly forms = inject(FormDAO);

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

  private formOf(record: FormCaseRecord): Form {
    return this.forms.map({ ...record, id: record.form_id!, formFields: record.formFieldCases });
  }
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
