import { Component, Input } from '@angular/core';
import * as _ from 'core/utils/_';

/** Marks what was searched for: `<span [string-contains]="search" [text]="zone.name"></span>`. */
@Component({
  selector: '[string-contains]',
  templateUrl: './StringContains.html',
  styles: '.string-contains-match { font-weight: bold; text-decoration: underline; }',
})
export class StringContains {
  @Input('string-contains') search?: string | null;
  @Input() text?: string | null;

  /** The first place in the text, in the text's own letters. */
  get match(): { prefix: string; matched: string; suffix: string } | undefined {
    if (!this.text || !this.search) return undefined;
    const found = new RegExp(_.escapeRegExp(this.search), 'iu').exec(this.text);
    if (!found) return undefined;
    const [matched] = found;
    return {
      prefix: this.text.slice(0, found.index),
      matched,
      suffix: this.text.slice(found.index + matched.length),
    };
  }
}
