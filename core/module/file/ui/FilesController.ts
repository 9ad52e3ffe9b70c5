/*
 * Hands the template the list of files that lies in the params of the current screen.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FilesDirective } from 'core/module/file/ui/FilesDirective';
import type { FilesParams } from 'core/module/file/ui/FilesPreloader';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The files of the user, or of the site that he is at. */
@Component({
  selector: 'files-view',
  imports: [FilesDirective, HeaderTitleElement, IonContent, TranslatePipe],
  templateUrl: './FilesView.html',
})
export class FilesController {
  private readonly states = inject(StateService);
  files = this.states.getParams<FilesParams>().files;

  /**
   * The field above is set once, when the component is made. Reading again here lets a screen that
   * is kept show the list that the params hold by then.
   */
  beforeEnter(): void {
    this.files = this.states.getParams<FilesParams>().files;
  }
}
