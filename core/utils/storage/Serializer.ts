import { Injectable } from '@angular/core';
import { isModel } from 'core/utils/helpers/models';
import { ModelClass, modelClass } from 'core/utils/model/modelRegistry';
import { optionalService } from 'core/utils/service';
import { SerializerMappingInverted } from 'core/utils/storage/SerializerMapping';
import { LOG } from 'core/utils/tokens/LOG';

type Holder = Record<string, unknown>;

/** Builds instances of the data classes from their stored records. */
@Injectable({ providedIn: 'root' })
export class Serializer {
  /** The data class of a type id or a name. */
  getClass(idOrName: number | string): ModelClass {
    const name = SerializerMappingInverted[idOrName] ?? String(idOrName);
    const found = modelClass(name);
    if (!found) throw new Error(`There is no data class ${name}`);
    return found;
  }

  /** The instance of a stored record; null when its class is unknown. A value without a type comes back unchanged. */
  inject(record: unknown): unknown {
    const typeId = typeOf(record);
    if (typeId === undefined) return record;

    let Class: ModelClass;
    try {
      Class = this.getClass(typeId);
    } catch (error) {
      optionalService(LOG)?.error(`Can not inject: ${typeId}`, error);
      return null;
    }
    return record instanceof Class ? record : new Class(record as never, true);
  }

  /** Builds every model in a value, inner ones first. Records of one hash become one shared instance. */
  deserialize(value: unknown): unknown {
    const instances = new Map<string, unknown>();
    const seen = new Set<unknown>();

    const instanceOf = (nested: unknown): unknown => {
      if (!isModel(nested)) return nested;
      const known = instances.get(nested.$s.h);
      // A link without a type stands for the record of its hash, never the other way round.
      if (known !== undefined || typeOf(nested) === undefined) return known ?? nested;
      const instance = this.inject(nested);
      instances.set(nested.$s.h, instance);
      return instance;
    };

    const rebuild = (holder: unknown): unknown => {
      if (typeof holder !== 'object' || holder === null || seen.has(holder)) return instanceOf(holder);
      const known = isModel(holder) ? instances.get(holder.$s.h) : undefined;
      if (known !== undefined && known !== holder) return known;
      seen.add(holder);
      const fields = holder as Holder;
      for (const key of Object.keys(fields)) {
        const nested = fields[key];
        const rebuilt = rebuild(nested);
        if (rebuilt === nested) continue;
        fields[key] = rebuilt;
        // In a cycle, the instance of this very record exists already and still has the old value.
        const early = isModel(holder) ? (instances.get(holder.$s.h) as Holder | null | undefined) : undefined;
        if (early && early[key] === nested) early[key] = rebuilt;
      }
      return instanceOf(holder);
    };

    if (!isModel(value)) return rebuild(value);
    const root = this.inject(value);
    instances.set(value.$s.h, root);
    rebuild(root);
    return root;
  }
}

function typeOf(record: unknown): number | undefined {
  return (record as { $s?: { n?: number } } | null | undefined)?.$s?.n ?? undefined;
}
