/*
 * Shows the feedback form as a page of its own and goes back once the feedback is saved. A failed
 * navigation is caught, so it does not surface as an unhandled rejection.
 */
import { Component, inject } from '@angular/core';
import { FeedbackForm } from 'core/module/feedback/ui/form/FeedbackForm';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'feedback-view',
  imports: [FeedbackForm, HeaderTitleElement, TranslatePipe],
  templateUrl: './FeedbackView.html',
})
export class FeedbackController {
  private readonly states = inject(StateService);

  onFeedbackSaved(): void {
    this.states.goBack().catch(() => undefined); // logged there
  }
}
