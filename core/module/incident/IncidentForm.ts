/*
 * Lets a form screen work on the incident that is open in the session. open() reads that incident
 * and gives it a form case, the getters hand out the case and its type, submit() saves, and
 * leaving is passed on to IncidentExit. open() has to come first, because submit() and discard()
 * rely on the incident it found.
 */
import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import type { IncidentType } from 'core/module/incident/IncidentType';
import type { FormCase } from 'core/module/task/form/FormCase';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import type { OpenForm } from 'core/module/task/form/ui/OpenForm';
import type { Model } from 'core/utils/model/Model';

/** The form of an incident, as the last step of recording it. One for each screen. */
@Injectable()
export class IncidentForm implements OpenForm {
  /**
   * The form lies on top of the incident screen; leaveSaved() in IncidentExit counts the same two
   * steps.
   */
  readonly stepsBack = 2;
  private readonly formCases = inject(FormCaseDAO);
  private readonly incidents = inject(IncidentDAO);
  private readonly leaving = inject(IncidentExit);
  private readonly session = inject(IncidentSessionStorage);
  private incident?: Incident;

  get formCase(): FormCase | undefined {
    return this.incident?.formCase;
  }

  get subject(): IncidentType | undefined {
    return this.incident?.type;
  }

  open(): void {
    this.incident = this.session.get();
    const form = this.incident?.type?.form;
    // A case that is already there stays, so entries survive a return to the form.
    if (!this.incident || !form || this.incident.formCase) return;
    this.incident.formCase = this.formCases.createCase(form);
    void this.session.update();
  }

  update(changed: Model): void {
    // Saving empties the session, so a change that arrives afterwards has nothing left to be
    // stored in.
    if (this.session.get()) void this.session.update(changed);
  }

  async submit(): Promise<string | undefined> {
    const ticket = await this.incidents.saveIncident(this.incident!);
    return ticket.isStored() ? 'INCIDENT_SAVED' : undefined;
  }

  /** The next one begins empty: the user may choose another type. */
  discard(): void {
    this.incident!.formCase = undefined;
    void this.session.update();
  }

  mayLeave(): Promise<boolean> {
    return this.leaving.mayLeave();
  }

  close(): void {
    this.leaving.forget();
  }
}
