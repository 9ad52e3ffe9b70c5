import { Injectable, inject } from '@angular/core';
import { Incident } from 'core/module/incident/Incident';
import { IncidentBroker } from 'core/module/incident/IncidentBroker';
import type { SavedIncident } from 'core/module/incident/IncidentDraftStorage';
import { IncidentProxy } from 'core/module/incident/IncidentProxy';
import type { IncidentRecord } from 'core/module/incident/IncidentRecord';
import { IncidentType } from 'core/module/incident/IncidentType';
import type { IncidentTypeRecord } from 'core/module/incident/IncidentTypeRecord';
import { Form } from 'core/module/task/form/Form';
import { FormDAO } from 'core/module/task/form/FormDAO';
import type { Zone } from 'core/module/zone/Zone';
import { Image } from 'core/utils/camera/Image';
import { DAO } from 'core/utils/http/DAO';
import { EntityReply, ResultResolverService } from 'core/utils/http/ResultResolverService';
import { LanguageDAO } from 'core/utils/language/LanguageDAO';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

export interface IncidentFrequency {
  amount: number;
  name?: string;
}

/** What happens at the sites. */
@Injectable({ providedIn: 'root' })
export class IncidentDAO extends DAO {
  private readonly broker = inject(IncidentBroker);
  private readonly forms = inject(FormDAO);
  private readonly languages = inject(LanguageDAO);
  private readonly proxy = inject(IncidentProxy);
  private readonly resolver = inject(ResultResolverService);

  /** What can happen at a site whose jobs and checkpoints are mapped: they bring the forms. */
  map(records: readonly IncidentTypeRecord[], zone: Zone): IncidentType[] {
    return records.map((record) => {
      const { id, name, description, form_id, form_name } = record;
      const translated = this.languages.findTranslation(
        record.translated_name?.translations,
        record.translated_description?.translations,
      );
      const stub = form_id ? { id: form_id, name: form_name } : undefined;
      const form = stub && (this.forms.findInZone(stub, zone) ?? new Form(stub));
      return new IncidentType({ id, ...(translated.name ? translated : { name, description }), form });
    });
  }

  /** The one that was being written. Resolves when it is in the queue with all its photos. */
  saveIncident(incident: Incident): Promise<RequestTicket> {
    return this.proxy.saveIncident(incident);
  }

  /** At the start of a session: whether an earlier run of the app had saved it. What was missing is done. */
  finishSaved(incident: SavedIncident): Promise<boolean> {
    return this.proxy.finishSaved(incident);
  }

  /** The latest at a site. */
  async getLastIncidents({ id }: Pick<Zone, 'id'>, canceller?: PromiseLike<unknown>): Promise<Incident[]> {
    return this.mapResultService(await this.broker.getLastIncidents(id, canceller));
  }

  /** What is recorded most at a site. */
  async getMostFrequentIncidents(
    { id }: Pick<Zone, 'id'>,
    canceller?: PromiseLike<unknown>,
  ): Promise<IncidentFrequency[]> {
    const types = (await this.broker.getMostFrequentIncidents(id, canceller)) ?? [];
    return types.map((type) => ({ amount: type.amount, name: this.nameOf(type) }));
  }

  /** The incidents of a list of the server. */
  mapResultService(reply: EntityReply<Omit<IncidentRecord, 'entities'>> | null | undefined): Incident[] {
    if (!reply) return [];
    return (this.resolver.resolve(reply) as unknown as IncidentRecord[]).map((record) => this.mapIncident(record));
  }

  private mapIncident({ id, amount, text, created, files, entities = {} }: IncidentRecord): Incident {
    const { user, occurrenceType: type, scannable, zone, customer } = entities;
    return new Incident({
      id,
      amount,
      message: text,
      timestamp: created,
      user: user && { id: user.id, firstName: user.firstName, lastName: user.lastName },
      type: type && new IncidentType({ id: type.id, name: this.nameOf(type) }),
      checkpoint: scannable && { id: scannable.id, name: scannable.name },
      zone: { id: zone?.id, name: zone?.name, parent: { id: customer?.id, name: customer?.name } },
      attachedPicturePaths: (files ?? []).map(
        ({ url, normalizedUrl, thumbnailUrl }) =>
          new Image({ aws: normalizedUrl || url, awsThumbnail: thumbnailUrl || url }),
      ),
    });
  }

  private nameOf({ translated_name: name }: IncidentTypeRecord): string | undefined {
    return this.languages.findTranslation(name?.translations).name;
  }
}
