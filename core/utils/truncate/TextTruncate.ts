import { Component, Input } from '@angular/core';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { KeyOrText, hasTranslation, translate } from 'core/utils/translation/translate';

const DEFAULT_THRESHOLD = 150;

/** Folds a long text: `<p [text-truncate]="memo.text" [charsThreshold]="80" showLessLabel="true"></p>`. */
@Component({
  selector: '[text-truncate]',
  imports: [TranslatePipe],
  templateUrl: './TextTruncate.html',
})
export class TextTruncate {
  @Input('text-truncate') text?: string | null;
  /** Translation key of the text, in place of a text. */
  @Input() locale?: KeyOrText;
  @Input() charsThreshold?: number | string;
  @Input() moreLabelLocal: KeyOrText = 'MORE';
  @Input() lessLabelLocal: KeyOrText = 'LESS';
  /** Lets the user fold the text again. */
  @Input() showLessLabel?: boolean | string;
  isOpen = false;

  get whole(): string {
    if (this.locale) return hasTranslation(this.locale) ? translate(this.locale) : '';
    return this.text ?? '';
  }

  get threshold(): number {
    return Number.parseInt(String(this.charsThreshold), 10) || DEFAULT_THRESHOLD;
  }

  /** The text often stands in an entry that reacts to taps itself. */
  toggle(event: Event): void {
    event.stopPropagation();
    event.preventDefault();
    this.isOpen = !this.isOpen;
  }
}
