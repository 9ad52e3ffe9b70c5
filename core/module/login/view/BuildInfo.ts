/*
 * Shows branch, build time and age of the build, each line only when the configuration has its
 * value.
 */
import { Component, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Tells a developer which build this is. */
@Component({
  selector: 'build-info',
  imports: [TranslatePipe],
  template: `
    @if (git.branch) {
      <span>{{ git.branch }}</span>
    }
    @if (git.timestamp) {
      <span>{{ built }} - {{ 'X_TIME_AGO' | translate: { time: age } }}</span>
    }
  `,
  styles: ':host { display: flex; flex-wrap: wrap; justify-content: center; gap: 0 12px; }',
})
export class BuildInfo {
  readonly git = inject(Config).stage.dev.git;
  /**
   * Reads git, so it has to be initialised after it.
   */
  readonly built = _.formatMoment(this.git.timestamp, 'DD.MM.YYYY, HH:mm');
  /**
   * Worked out once on creation, so it does not tick. Without a timestamp it counts from 1970, but
   * the template then leaves it out.
   */
  readonly age = inject(DurationFormat).humanize(Date.now() - (this.git.timestamp ?? 0));
}
