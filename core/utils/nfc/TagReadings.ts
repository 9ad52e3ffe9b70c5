import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { ageOf, steadyMoment } from 'core/utils/http/ageOf';

const REPEATED_WITHIN_MS = 10_000;

const now = () => ({ firstTryTimestamp: Date.now(), steadyFirstTry: steadyMoment(Date.now()) });

/** From the first reading to the last that follows soon after another. */
interface Stay {
  readAt: ReturnType<typeof now>;
  /** Who has done his part for it. */
  served: Set<object>;
}

/** Knows the tags that a phone lies on: they are read again and again, though nobody holds them there. */
@Injectable({ providedIn: 'root' })
export class TagReadings {
  private readonly stays = new Map<string, Stay>();

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.stays.clear());
  }

  /** To be called for every reading, also for one that is refused. */
  note(tagId: string): void {
    const stay = this.find(tagId);
    if (stay) stay.readAt = now();
    else this.stays.set(tagId, { readAt: now(), served: new Set() });
  }

  /** For whoever does something at a tag, and must do it once only: whether he has asked before since it lies there. */
  isRepetition(tagId: string | undefined, asking: object): boolean {
    const served = this.find(tagId)?.served;
    const isRepetition = !!served?.has(asking);
    served?.add(asking);
    return isRepetition;
  }

  private find(tagId = ''): Stay | undefined {
    const stay = this.stays.get(tagId);
    return stay && ageOf(stay.readAt) <= REPEATED_WITHIN_MS ? stay : undefined;
  }
}
