/*
 * Builds form models from the server's records and finds a form by its id. `get` looks through the
 * jobs of the current site first and asks the server only when none of them has the form; that
 * reply goes through `map` as well. `FormCaseDAO` also calls `map`, with the form part of a
 * filled-in record, so both kinds of record give the same fields.
 */
import { Injectable, inject } from '@angular/core';
import type { FormField } from 'core/module/task/form/field/FormField';
import { classOfType } from 'core/module/task/form/field/fieldTypes';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { FormFieldTextOption } from 'core/module/task/form/field/FormFieldTextOption';
import { Form } from 'core/module/task/form/Form';
import { FormBroker } from 'core/module/task/form/FormBroker';
import type { FormFieldRecord, FormOptionRecord, FormRecord } from 'core/module/task/form/FormRecord';
import type { Job } from 'core/module/task/job/Job';
import { jobBucketsOf } from 'core/module/zone/jobBucketsOf';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneSessionStorage } from 'core/module/zone/ZoneSessionStorage';
import { DAO } from 'core/utils/http/DAO';

@Injectable({ providedIn: 'root' })
export class FormDAO extends DAO {
  private readonly broker = inject(FormBroker);
  private readonly zones = inject(ZoneSessionStorage);

  /** A field of an unknown type is left out. */
  map(record: FormRecord): Form {
    const { id, name, description, formFields } = record;
    return new Form({
      id,
      name,
      description,
      allowCaseTakeover: record.allow_case_takeover,
      allowCaseImageTakeover: record.allow_case_image_takeover,
      fields: (formFields ?? []).flatMap(mapField),
    });
  }

  /** The one that the current site has, else the server's. */
  get({ id }: Pick<Form, 'id'>): Promise<Form> {
    // A hit hands out the very object that hangs on the job, not a copy, so a change to it shows
    // there too.
    const known = this.findInZone({ id });
    if (known) return Promise.resolve(known);
    return this.makeCancellable(this.broker, 'get', (record) => this.map(record), id);
  }

  /**
   * An undefined zone that is passed in also falls back to the current one, by the default value.
   */
  findInZone({ id }: Pick<Form, 'id'>, zone: Zone | undefined = this.zones.get()): Form | undefined {
    if (!zone) return undefined;
    const jobs = jobBucketsOf(zone).flatMap(({ tasks }) => tasks as Job[]);
    return jobs.find(({ form }) => form && form.id === id)?.form;
  }
}

function mapField({ id, type, name, required, description, options }: FormFieldRecord): FormField[] {
  const FieldOfType = classOfType(type);
  // A list of one or none, which `flatMap` in `map` joins, so an unknown type leaves no gap.
  return FieldOfType ? [new FieldOfType({ id, name, required, description, ...withOptions(type, options) })] : [];
}

function withOptions(type: string, options: FormFieldRecord['options']): object | undefined {
  // Null options become an empty list. For a type such as "String" the undefined spreads to
  // nothing.
  return type === 'List' || type === 'Checkbox' ? { options: (options ?? []).map(mapOption) } : undefined;
}

/**
 * The order must stay that of the record, since answers are paired with options by index.
 */
function mapOption({ id, type, value }: FormOptionRecord): FormFieldOption | FormFieldTextOption {
  return type === 'simple' ? new FormFieldOption({ id, name: value }) : new FormFieldTextOption({ id });
}
