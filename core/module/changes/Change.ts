/*
 * Model of one step in a history: who made it, when, and which values changed. The constructor
 * names its serializer mapping to `Model` before `construct` takes the given fields.
 */
import type { ChangeEntry } from 'core/module/changes/ChangeEntry';
import type { Person } from 'core/module/user/Person';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What somebody has changed at one time. */
export class Change extends Model {
  id?: number;
  user?: Person;
  created?: string;
  changes?: ChangeEntry[];

  constructor(parameters?: Partial<Change>, serialized?: boolean) {
    super(SerializerMapping.Change);
    this.construct(parameters, serialized);
  }
}
