import { Injectable, inject } from '@angular/core';
import type { IncidentType } from 'core/module/incident/IncidentType';
import type { Form } from 'core/module/task/form/Form';
import { FormDAO } from 'core/module/task/form/FormDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { Time } from 'core/utils/time/Time';

const PAUSE_MS = 2000;

/** Gets the whole form of an incident's type, of which the site may have only the name. One for each screen. */
@Injectable()
export class TypeForm {
  /** What is on its way. */
  private load?: { formId?: number };
  private readonly forms = inject(FormDAO);
  private readonly time = inject(Time);
  private readonly zones = inject(ZoneDAO);

  get isLoading(): boolean {
    return !!this.load;
  }

  /** Tries until there is a connection, or another type is chosen. The form then stays with the type. */
  async fetch(type: IncidentType | undefined): Promise<void> {
    this.cancel();
    const stub = type?.form;
    if (!stub || stub.fields) return;
    const load = (this.load = { formId: stub.id });
    while (this.load === load) {
      const form: Form | undefined = await this.forms.get(stub).catch(() => undefined);
      if (this.load !== load) return;
      if (form) {
        type.form = form;
        this.load = undefined;
        void this.zones.update(type);
      } else {
        await this.time.delay(PAUSE_MS);
      }
    }
  }

  cancel(): void {
    const { load } = this;
    this.load = undefined;
    if (load) this.forms.cancel('get', load.formId);
  }
}
