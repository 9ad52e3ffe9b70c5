import { AfterViewInit, Component, EventEmitter, Output, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonSpinner } from '@ionic/angular';
import { FeedbackDraft } from 'core/module/feedback/FeedbackDraft';
import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { FeedbackService } from 'core/utils/log/FeedbackService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What the user wants to tell the makers of the app. */
@Component({
  selector: 'feedback-form',
  imports: [FormsModule, IonButton, IonContent, IonFooter, IonSpinner, TranslatePipe],
  templateUrl: './FeedbackForm.html',
  styles: ':host { display: contents; } ion-spinner { margin-inline-start: 12px; }',
})
export class FeedbackForm implements AfterViewInit {
  /** The feedback is safe. Until then the text stays in the form. */
  @Output() readonly feedbackSaved = new EventEmitter<void>();
  readonly draft = inject(FeedbackDraft);
  sendLogFile = true;
  isSending = false;
  private readonly browser = inject(InAppBrowser);
  private readonly feedback = inject(FeedbackService);

  constructor() {
    if (inject(Config).stage.dev.autofill.feedback) this.draft.message ||= 'Automatisch ausgefüllt';
  }

  ngAfterViewInit(): void {
    this.browser.replaceLinks('feedback-form a');
  }

  async send(): Promise<void> {
    if (this.isSending) return; // two quick taps
    this.isSending = true;
    const { message } = this.draft;
    if (await this.feedback.sendFeedback(message, this.sendLogFile)) {
      // He may have left the form meanwhile, and begun another text.
      if (this.draft.message === message) this.draft.message = '';
      this.feedbackSaved.emit();
    } else {
      this.isSending = false;
    }
  }
}
