import { AfterViewInit, Component, EventEmitter, OnDestroy, Output, inject } from '@angular/core';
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
export class FeedbackForm implements AfterViewInit, OnDestroy {
  /** The feedback is safe. Until then the text stays in the form. */
  @Output() readonly feedbackSaved = new EventEmitter<void>();
  private readonly draft = inject(FeedbackDraft);
  message = inject(Config).stage.dev.autofill.feedback ? 'Automatisch ausgefüllt' : this.draft.message;
  sendLogFile = true;
  isSending = false;
  private readonly browser = inject(InAppBrowser);
  private readonly feedback = inject(FeedbackService);

  ngAfterViewInit(): void {
    this.browser.replaceLinks('feedback-form a');
  }

  ngOnDestroy(): void {
    this.draft.message = this.message;
  }

  async send(): Promise<void> {
    if (this.isSending) return; // two quick taps
    this.isSending = true;
    if (await this.feedback.sendFeedback(this.message, this.sendLogFile)) {
      this.draft.message = this.message = ''; // he may have left the form meanwhile
      this.feedbackSaved.emit();
    } else {
      this.isSending = false;
    }
  }
}
