/*
 * Converts the server's change records into `Change` models. `map` renames the time of the change
 * to `created` and passes each old and new value through `valueOf`, which simplifies it according
 * to its attribute.
 */
import { Injectable, inject } from '@angular/core';
import { Change } from 'core/module/changes/Change';
import { ChangeEntry } from 'core/module/changes/ChangeEntry';
import { StatusMapper, type RawStatus } from 'core/module/status/StatusMapper';
import type { Person } from 'core/module/user/Person';

/** A change as the server sends it. */
export interface ChangeRecord {
  id: number;
  user?: Person;
  change_at?: string;
  changes?: { attribute: string; prev?: unknown; new?: unknown }[] | null;
}

@Injectable({ providedIn: 'root' })
export class HistoryMapper {
  private readonly statuses = inject(StatusMapper);

  /**
   * Missing records give an empty list, whereas a record without `changes` keeps `undefined`
   * there.
   */
  map(records: readonly ChangeRecord[] | null | undefined): Change[] {
    return (records ?? []).map(({ change_at, changes, ...record }) => {
      const entries = changes?.map(({ attribute, prev, new: after }) => {
        return new ChangeEntry({ attribute, prev: this.valueOf(attribute, prev), new: this.valueOf(attribute, after) });
      });
      return new Change({ ...record, created: change_at, changes: entries });
    });
  }

  /**
   * Groups become their names, so `[{ name: 'North' }]` gives `['North']` and null gives `[]`. A
   * file becomes its filename, or `undefined` without one. Attributes not handled here keep their
   * value as it came.
   */
  private valueOf(attribute: string, value: unknown): unknown {
    if (attribute === 'group') return ((value ?? []) as { name?: string }[]).map(({ name }) => name);
    if (attribute === 'file') return (value as { filename?: string } | null | undefined)?.filename;
    return attribute === 'status' ? this.statuses.map(value as RawStatus) : value;
  }
}
