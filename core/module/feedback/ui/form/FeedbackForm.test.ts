/*
 * Opens the form four times and once more after a reset, to follow the text that FeedbackDraft
 * keeps between them. Sending is replaced by a promise that the test resolves itself.
 */
import { TestBed } from '@angular/core/testing';
import { FeedbackForm } from 'core/module/feedback/ui/form/FeedbackForm';
import { HookService } from 'core/utils/HookService';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { FeedbackService } from 'core/utils/log/FeedbackService';

it('A feedback waits for its author until it is sent, and nobody else finds it', async () => {
  // Set when send() runs; calling it lets the pending feedback arrive.
  let arrive!: (isSafe: boolean) => void;
  const sendFeedback = () => new Promise<boolean>((resolve) => (arrive = resolve));
  TestBed.configureTestingModule({
    providers: [
      { provide: InAppBrowser, useValue: { replaceLinks: () => undefined } },
      { provide: FeedbackService, useValue: { sendFeedback } },
    ],
  });
  const open = async () => {
    const screen = TestBed.createComponent(FeedbackForm);
    screen.detectChanges();
    await screen.whenStable();
    return { screen, field: (screen.nativeElement as HTMLElement).querySelector('textarea')! };
  };
  const write = (field: HTMLTextAreaElement, text: string) => {
    field.value = text;
    // Angular's forms take over the text on this event, not on the assignment.
    field.dispatchEvent(new Event('input'));
  };

  const first = await open();
  write(first.field, 'The gate');
  first.screen.destroy();
  const second = await open();
  expect(second.field.value).toBe('The gate');

  const sent = second.screen.componentInstance.send();
  second.screen.destroy();
  const third = await open();
  write(third.field, 'The lamp');
  // 'The gate' arrives while the draft already reads 'The lamp'. The two differ, so send() must
  // not clear the draft.
  arrive(true);
  await sent;
  third.screen.destroy();
  const fourth = await open();
  expect(fourth.field.value).toBe('The lamp');

  // The login screen is there before this one goes.
  TestBed.inject(HookService).execute('RESET_APP');
  // The form goes after the reset and must not bring its text back.
  fourth.screen.destroy();
  expect((await open()).field.value).toBe('');
});
