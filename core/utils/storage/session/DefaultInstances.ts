import { Injectable, inject } from '@angular/core';
import { Serializer } from 'core/utils/storage/Serializer';

type Fields = Record<string, unknown>;

/** What the data classes begin with. Fields that still have these values need not be stored. */
@Injectable({ providedIn: 'root' })
export class DefaultInstances {
  private readonly serializer = inject(Serializer);
  private readonly instances = new Map<number, Fields>();

  of(typeId: number): Fields {
    let instance = this.instances.get(typeId);
    if (!instance) {
      const Class = this.serializer.getClass(typeId);
      instance = { ...new Class(undefined, true), timestamp: undefined };
      this.instances.set(typeId, instance);
    }
    return instance;
  }
}
