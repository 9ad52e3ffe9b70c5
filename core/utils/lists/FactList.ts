/*
 * Draws facts as rows, each with a translated label above its lines. `fact` builds one from a
 * single text and leaves `lines` empty when there is none; `shown` then drops it, so callers can
 * list all facts without conditions of their own. A line with a colour becomes a label, the others
 * go through `TextTruncate`.
 */
import { Component, Input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/**
 * The colour decides first: a line that has both is drawn without its icon.
 */
interface Line {
  text: string;
  icon?: string;
  /** Makes a label of it, such as a state or a warning. */
  colour?: string;
}

/**
 * The template tracks rows by `label`, so it must be unique within one list.
 */
export interface Fact {
  label: KeyOrText;
  lines: Line[];
}

/** Without a text it is nothing to show. */
export function fact(label: KeyOrText, text: string | undefined): Fact {
  // An empty text counts as missing too: `fact('NAME', '')` has no lines and gets no row.
  return { label, lines: text ? [{ text }] : [] };
}

/** What is known of a record, each fact under its label. One without lines is left out. */
@Component({
  selector: 'fact-list',
  imports: [IonIcon, TextTruncate, TranslatePipe],
  template: `
    <ul class="list">
      @for (fact of shown; track fact.label) {
        <li class="row">
          <div class="row-text">
            <span class="row-note">{{ fact.label | translate }}</span>
            @for (line of fact.lines; track $index) {
              @if (line.colour) {
                <span class="label" [class]="line.colour">{{ line.text }}</span>
              } @else {
                <div class="line">
                  @if (line.icon) {
                    <ion-icon [name]="line.icon" aria-hidden="true" />
                  }
                  <span
                    class="row-title"
                    [text-truncate]="line.text"
                    [charsThreshold]="charsThreshold"
                    [showLessLabel]="true"
                  ></span>
                </div>
              }
            }
          </div>
        </li>
      }
    </ul>
  `,
  styles: `
    .line {
      display: flex;
      align-items: baseline;
      gap: 8px;
    }

    .row-title {
      min-width: 0;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }

    ion-icon {
      flex: none;
      color: var(--qlm-muted);
      transform: translateY(2px);
    }
  `,
})
export class FactList {
  @Input({ required: true }) facts!: Fact[];
  /** Longer texts are folded. */
  @Input() charsThreshold = 70;

  /**
   * Each read gives a new array; the rows are kept all the same, because they are tracked by
   * label.
   */
  get shown(): Fact[] {
    return this.facts.filter(({ lines }) => lines.length);
  }
}
