import { Injectable } from '@angular/core';
import * as _ from 'core/utils/_';

type Entity = Record<string, unknown>;

/** A reply that names the records it refers to by id, and brings them in a table of their own. */
export interface EntityReply<T> {
  result: (T & { entities: Entity })[];
  entities: Record<string, Record<string, unknown>>;
}

/** Puts the records that a reply refers to in the place of their ids. */
@Injectable({ providedIn: 'root' })
export class ResultResolverService {
  /** The entries of the reply itself, changed in place: `creator_id: 7` becomes `creator: { … }`. */
  resolve<T>(reply: EntityReply<T>): EntityReply<T>['result'] {
    for (const { entities } of reply.result) {
      for (const [key, id] of Object.entries(entities)) {
        if (typeof id === 'number' || typeof id === 'string') entities[key] = reply.entities[key][id];
        _.rename(entities, key, _.camelCase(key.replaceAll('_id', '')));
      }
    }
    return reply.result;
  }
}
