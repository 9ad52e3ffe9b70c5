/*
 * Draws one absence as a row with its period, its length, a coloured label for its type if it has
 * one, and its status; a tap hands the entry itself to the parent through choose.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import type { Absence } from 'core/module/absences/Absence';
import { durationText, periodText } from 'core/module/absences/ui/absenceTexts';
import { StatusLabel } from 'core/module/status/StatusLabel';
import { TapRow } from 'core/utils/lists/TapRow';

/** An absence in a few lines, as an entry of a list. */
@Component({
  selector: 'absence',
  imports: [StatusLabel, TapRow],
  template: `
    <tap-row [title]="period(entry)" (tap)="choose.emit(entry)">
      <span class="row-note">{{ duration(entry) }}</span>
      <div class="labels">
        @if (entry.type; as type) {
          <span class="label" [style.background]="type.backgroundColor" [style.color]="type.color">{{
            type.name
          }}</span>
        }
        <status-label [status]="entry.status" />
      </div>
    </tap-row>
  `,
})
export class AbsenceDirective {
  @Input({ required: true }) entry!: Absence;
  @Output() readonly choose = new EventEmitter<Absence>();
  /**
   * A template reaches just the members of its class, so the imported functions are held as
   * fields.
   */
  readonly duration = durationText;
  readonly period = periodText;
}
