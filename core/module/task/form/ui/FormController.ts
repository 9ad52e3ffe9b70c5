/*
 * Runs the screen on which a form is filled in, for incidents and jobs alike; what differs between
 * them lies behind `form`. Entering opens the form and registers hooks, whose undo steps gather in
 * `clean` and run on leaving. Entries go to `form.update` at once or after a pause in typing. The
 * ways out that save, submit or find the form already sent pass through `exit`, whose `isLeaving`
 * keeps the back button from asking meanwhile.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { downloadOutline, pauseOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { IncidentForm } from 'core/module/incident/IncidentForm';
import { isIncidentForm } from 'core/module/incident/isWritingIncident';
import type { FormCase } from 'core/module/task/form/FormCase';
import { type FormChange, FormEntry } from 'core/module/task/form/ui/FormEntry';
import { FormFetchAppUpdater } from 'core/module/task/form/ui/FormFetchAppUpdater';
import type { OpenForm } from 'core/module/task/form/ui/OpenForm';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobForm } from 'core/module/task/job/JobForm';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { dateAndTime } from 'core/utils/filters/DateAndTimePipe';
import { LineBreakToHtmlPipe } from 'core/utils/filters/LineBreakToHtmlPipe';
import { userName } from 'core/utils/filters/UserNamePipe';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { HookService } from 'core/utils/HookService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { SafeExit } from 'core/utils/navigation/SafeExit';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import type { PopupButton } from 'core/utils/popup/PopupSettings';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { label, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ downloadOutline, pauseOutline });

/** A form that is filled in. */
@Component({
  selector: 'form-view',
  imports: [
    FormEntry,
    FormsModule,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonIcon,
    LineBreakToHtmlPipe,
    TranslatePipe,
  ],
  templateUrl: './FormView.html',
  providers: [IncidentForm, JobForm, SafeExit],
})
export class FormController {
  /**
   * Chosen once, when the component is created. Both classes are provided by this component, so
   * the form's state lives as long as the screen.
   */
  readonly form: OpenForm = isIncidentForm() ? inject(IncidentForm) : inject(JobForm);
  readonly exit = inject(SafeExit);
  private readonly backButton = inject(BackButtonService);
  private readonly hooks = inject(HookService);
  private readonly locker = inject(AsyncActionLocker);
  private readonly nfc = inject(NFCService);
  private readonly pictures = inject(PictureService);
  private readonly popups = inject(PopupService);
  private readonly select = inject(SelectServiceModal);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly updater = inject(FormFetchAppUpdater);
  /**
   * Undo steps of the hooks and of the NFC lock, run by `beforeLeave`.
   */
  private clean: (() => void)[] = [];
  /** The latest entry that was typed. */
  private typed?: FormChange['entry'];

  get oCase(): FormCase | undefined {
    return this.form.formCase;
  }

  /** When and by whom the entries were made that were taken over. */
  get template(): string | undefined {
    const { templateId, created, user } = this.oCase ?? {};
    // A missing date or name is filtered out, so that no lone dash remains.
    return templateId === undefined ? undefined : [dateAndTime(created), userName(user)].filter(Boolean).join(' - ');
  }

  beforeEnter(): void {
    // The screen that a killed app comes back to is entered without a direction.
    const isRestored = this.states.direction === undefined;
    // Must come before the late picture is looked for, as that needs the field cases of the opened
    // form.
    this.form.open(this.states.getParams(), isRestored);
    if (isRestored) void this.takeLatePicture();
    const { APP_PAUSED, BEFORE_LOGOUT, LOGIN_COMPLETE, ZONE_EXIT } = this.hooks.HOOK;
    // When this screen learns that it is left, an expired session or the site may be gone with the entries.
    const priority = this.hooks.PRIORITY.MEDIUM;
    // `keep` is optional; for a form without it these hooks do nothing.
    this.clean = [BEFORE_LOGOUT, ZONE_EXIT].map((hook) =>
      this.hooks.register(hook, () => this.form.keep?.(), { priority }),
    );
    // The time that would store it stands still while the app is not in front.
    this.clean.push(this.hooks.register(APP_PAUSED, () => this.typed && this.form.update(this.typed)));
    // Before that there is no queue.
    if (isRestored) this.clean.push(this.hooks.register(LOGIN_COMPLETE, () => void this.leaveSent()));
  }

  afterEnter(): void {
    if (!this.oCase) return void this.states.goBack({ fast: true }); // somebody has come here by an address
    // Handed over without its object, which works because `abort` is an arrow function and keeps
    // `this`.
    this.backButton.setListener(this.abort);
    this.clean.push(this.nfc.refuse('NFC_LOCKED_DUE_TO_OPEN_FORM'));
    // A restored screen also tries this after login, since at this point the queue may not be
    // there yet.
    if (this.form.isDraft) void this.leaveSent();
  }

  beforeLeave(): void {
    // `splice(0)` empties the list as it hands it out, so a second call does not undo anything
    // twice.
    for (const step of this.clean.splice(0)) step();
    this.backButton.unSetListener();
    this.form.close();
  }

  persist({ entry, delayMs }: FormChange): void {
    // Without a delay, or with 0, the entry is stored at once and `typed` stays as it was.
    if (!delayMs) return this.form.update(entry);
    // Remembered so that the pause hook can store it before the wait is over.
    this.typed = entry;
    // The entry's own key goes with the wait, so that typing in one field is told apart from
    // typing in another.
    this.time.waitForLast(entry.$s.h, () => this.form.update(entry), delayMs);
  }

  async fetchCases(): Promise<void> {
    if (!this.updater.isUpToDate()) return;
    const options = { showToastOnLostConnection: true, stopProgressOnSuccess: true };
    const load = (canceller: Promise<void>) => this.form.listEarlier!(canceller);
    // Only a failed load ends the method below; an empty list is truthy and still opens the
    // dialog.
    const cases = await this.locker.load(load, options).catch(() => undefined); // the user has been told
    if (!cases) return;
    const entries = cases.map(entryOf);
    const chosen = await this.select.showDialog('FORM_CASES', entries, { fixedOrder: true }).catch(() => undefined);
    // The choice is looked up among the entries made above, because their `ref` leads back to the
    // job case.
    const jobCase = chosen && (_.findInstance(entries, chosen)?.ref as JobCase);
    if (jobCase?.formCase) this.form.takeOver!(jobCase.formCase);
  }

  /** At the back button. Gives whether the form has closed. */
  readonly abort = async (): Promise<boolean> => {
    // False here means that this call has not closed the form, not that the form stays open.
    if (this.exit.isLeaving) return false; // it is being saved
    // The choice becomes `confirmed` in the answer. The button for going on has none, so it
    // matches neither case below.
    const button = (key: string, type?: PopupButton['type'], choice?: string): PopupButton => {
      return { text: translate(key), type, onTap: () => choice };
    };
    const answer = await this.popups.create({
      titleI18n: 'FORM_NOT_COMPLETED',
      templateI18n: 'FORM_NOT_COMPLETED_DESCRIPTION',
      buttons: [
        ...(this.form.pause ? [button('SAVE_FORM', 'button-royal', 'save')] : []),
        button('DISCARD_FORM', 'button-assertive', 'discard'),
        button('FILL_OUT_FURTHER'),
      ],
    });
    // After saving, the next line returns `isLeaving`, so the result tells whether the exit is
    // under way. Going on with the form takes the same return.
    if (answer?.confirmed === 'save') await this.save();
    if (answer?.confirmed !== 'discard') return this.exit.isLeaving;
    this.form.discard();
    await this.states.goBack({ fast: true });
    return true;
  };

  async mayLeave(): Promise<boolean> {
    // While an exit runs the answer is no, without a popup. Otherwise the form's own `mayLeave`
    // decides, and a false from it counts; `abort` asks the user only if the form has no such
    // method.
    return !this.exit.isLeaving && (this.form.mayLeave?.() ?? this.abort());
  }

  save(): Promise<void> {
    // Needs a form that can pause; the popup offers saving only for such a form.
    return this.exit.leaveAfter(() => this.form.pause!());
  }

  async close(): Promise<void> {
    const isConfirmed = await this.popups.confirm({ titleI18n: 'WARNING', templateI18n: 'FORM_CLOSE_SURE' });
    // Submitting runs inside the exit, so the back button does not open the popup while it is on
    // its way.
    if (isConfirmed) await this.exit.leaveAfter(() => this.form.submit(), this.form.stepsBack);
  }

  private async leaveSent(): Promise<void> {
    // A form without `findSent`, or one for which it finds nothing, stays open. Otherwise the text
    // is passed on as if the form had just been sent.
    const text = await this.form.findSent?.();
    if (text) await this.exit.leaveAfter(() => Promise.resolve(text), this.form.stepsBack);
  }

  /** Android may have ended the app while the camera was open for one of the fields. */
  private async takeLatePicture(): Promise<void> {
    // The picture is matched by the key of its field case; the entry it finds comes back as
    // `owner`.
    const findField = (tag: unknown) => this.oCase?.fieldCases?.find(({ $s }) => $s.h === tag);
    const picture = await this.pictures.getCachedImage(findField);
    if (!picture) return;
    // Goes through `answer`, which also resets `isCleared`; otherwise a field emptied earlier
    // would lose the picture at the next reload.
    picture.owner.answer(new Image({ path: picture.path }));
    this.form.update(picture.owner);
  }
}

/**
 * Keeps the job case in `ref`, which `fetchCases` reads after the choice; the other values are
 * only shown.
 */
function entryOf(jobCase: JobCase): SelectEntry {
  const { editTimestamp, user, formCase } = jobCase;
  return new SelectEntry({
    name: dateAndTime(editTimestamp),
    description: userName(user),
    highlight: `${label('FILLED_FIELDS')} ${formCase?.countEditedFields()}`,
    ref: jobCase,
  });
}
