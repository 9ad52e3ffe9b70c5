import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { ageOf, steadyMoment } from 'core/utils/http/ageOf';

const REPEATED_WITHIN_MS = 10_000;
/** A phone that lies on a tag reads it more often. */
const TAKEN_AWAY_AFTER_MS = 3000;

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
  /** By the clock of `performance`. */
  private touchedAt = -Infinity;

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.stays.clear());
    hooks.register(hooks.HOOK.SCREEN_TOUCHED, () => (this.touchedAt = performance.now()));
  }

  /** To be called for every reading, also for one that is refused. */
  note(tagId: string): void {
    const stay = this.find(tagId);
    if (stay && !this.isMeant(stay)) stay.readAt = now();
    else this.stays.set(tagId, { readAt: now(), served: new Set() });
  }

  /** For whoever does something at a tag, and must do it once only: whether he has asked before since it lies there. */
  isRepetition(tagId: string | undefined, asking: object): boolean {
    const served = this.find(tagId)?.served;
    const isRepetition = !!served?.has(asking);
    served?.add(asking);
    return isRepetition;
  }

  /** Whoever has the phone in his hand and holds it there again wants to do it again. */
  private isMeant({ readAt }: Stay): boolean {
    return this.touchedAt > readAt.steadyFirstTry.at && ageOf(readAt) >= TAKEN_AWAY_AFTER_MS;
  }

  private find(tagId = ''): Stay | undefined {
    const stay = this.stays.get(tagId);
    return stay && ageOf(stay.readAt) <= REPEATED_WITHIN_MS ? stay : undefined;
  }
}
