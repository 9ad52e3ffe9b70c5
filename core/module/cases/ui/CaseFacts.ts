/*
 * Shows a list of facts, each with a label, its lines and, if there is one, a warning. Labels and
 * warnings are translation keys, while the text of a line is shown as it is, with its line breaks
 * kept and long text shortened behind a toggle.
 */
import { Component, Input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { Fact } from 'core/module/cases/ui/facts';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

/** What is known of a case or a job, each under its label. */
@Component({
  selector: 'case-facts',
  imports: [IonIcon, TextTruncate, TranslatePipe],
  template: `
    <ul class="list">
      @for (fact of facts; track fact.label) {
        <li class="row">
          <div class="row-text">
            <span class="row-note">{{ fact.label | translate }}</span>
            @for (line of fact.lines; track $index) {
              <div class="line">
                @if (line.icon) {
                  <ion-icon [name]="line.icon" aria-hidden="true" />
                }
                <span class="row-title" [text-truncate]="line.text" [charsThreshold]="70" [showLessLabel]="true"></span>
              </div>
            }
            @if (fact.warning) {
              <span class="label energized">{{ fact.warning | translate }}</span>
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
export class CaseFacts {
  /**
   * Labels have to differ within one list, because the rows are tracked by them. Lines are tracked
   * by position, so the same text may occur twice. An empty array gives an empty list.
   */
  @Input({ required: true }) facts!: Fact[];
}
