import { Injectable } from '@angular/core';
import humanizeDuration from 'humanize-duration';
import { currentLanguage } from 'core/utils/translation/translate';

@Injectable({ providedIn: 'root' })
export class DurationFormat {
  /** A duration in words, "1 hour, 2 minutes"; nothing when it is no number. */
  humanize(ms: number | null | undefined): string | undefined {
    if (ms === null || ms === undefined || !Number.isFinite(ms)) return undefined;
    const [language] = currentLanguage().split('_');
    return humanizeDuration(ms, { largest: 2, round: true, language });
  }
}
