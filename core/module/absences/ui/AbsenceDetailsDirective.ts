/*
 * Shows one absence in four tabs and lets the user open its form or withdraw it. The facts are
 * worked out from the entry at each reading, so they hold no state of their own. At the start, and
 * again after each ABSENCES_UPDATE, the comments are fetched so that their tab can show a number;
 * after the hook the absences are fetched first. Withdrawing leaves the screen without waiting for
 * the server, which is why a failure is told in a toast.
 */
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { airplane, airplaneOutline } from 'ionicons/icons';
import type { Absence } from 'core/module/absences/Absence';
import { ABSENCES_UPDATE } from 'core/module/absences/ABSENCES_UPDATE';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { durationText, momentText, periodText } from 'core/module/absences/ui/absenceTexts';
import { HistoryDirective } from 'core/module/changes/ui/HistoryDirective';
import { CommentsDirective } from 'core/module/comments/ui/CommentsDirective';
import { NewCommentDirective } from 'core/module/comments/ui/NewCommentDirective';
import { FilesDirective2 } from 'core/module/file/ui/FilesDirective2';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { PartsDirective } from 'core/module/parts/ui/PartsDirective';
import { PartUpdate } from 'core/module/parts/ui/PartUpdate';
import { PhotoButton } from 'core/module/parts/ui/PhotoButton';
import { statusColour } from 'core/module/status/StatusLabel';
import { dateAndTimeCommaSeperated } from 'core/utils/filters/DateAndTimeCommaSeperatedPipe';
import { translateStatus } from 'core/utils/filters/TranslateStatusPipe';
import { HookService } from 'core/utils/HookService';
import type { HTTPReject } from 'core/utils/http/HTTPReject';
import { type Fact, fact, FactList } from 'core/utils/lists/FactList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { ToastService } from 'core/utils/toast/ToastService';
import { type KeyOrText, label, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ airplane, airplaneOutline });

/** An absence with its comments, files and history; it can be changed or withdrawn. */
@Component({
  selector: 'absence-details',
  imports: [
    CommentsDirective,
    FactList,
    FilesDirective2,
    HeaderTitleElement,
    HistoryDirective,
    IonButton,
    IonContent,
    IonFooter,
    NewCommentDirective,
    PartUpdate,
    PhotoButton,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './AbsenceDetailsDirective.html',
  styles: ':host { display: contents; }',
})
export class AbsenceDetailsDirective extends PartsDirective<Absence> implements OnInit, OnDestroy {
  readonly details: Tab = { title: 'ABSENCE', icon: 'airplane-outline' };
  readonly files: Tab = { title: 'ATTACHMENTS', icon: 'attach-outline' };
  /**
   * The order gives tabNumber its meaning: 0 is the details, 1 the comments, 2 the files and 3 the
   * changes. Field initialisers run from top to bottom, so details and files have to stand above
   * this line.
   */
  readonly tabs = [this.details, this.comments, this.files, this.changes];
  tab = this.details;
  /** Only of a tab that the user has tapped on. */
  subtitle?: KeyOrText;
  readonly dao = inject(AbsenceDAO);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  /**
   * Registering gives back the function that ends it. ngOnDestroy has to call it, or the hook
   * would go on fetching for a screen that is gone.
   */
  private readonly deregister = inject(HookService).register(ABSENCES_UPDATE, () => void this.update());

  /** The one to begin with, counted from 0. */
  @Input() set tabNumber(number: unknown) {
    // Both 2 and "2" open the files, as Number takes text too. Null and undefined count as 0, and
    // a value that fits no tab, such as 7 or "x", falls back to the details.
    this.tab = this.tabs[Number(number ?? 0)] ?? this.details;
  }

  get facts(): Fact[] {
    const { type, start, end, status, closed, submittedAt } = this.entry;
    // Who decided and when, as two more lines below the status. Without closed the list is empty
    // and the status stands alone.
    const decision = closed ? [closed.by.name ?? '', dateAndTimeCommaSeperated(closed.at)] : [];
    return [
      fact('ABSENCE_TYPE', type?.name),
      fact('STARTS_AT', momentText(this.entry, start)),
      fact('ENDS_AT', momentText(this.entry, end)),
      fact('ABSENCE_SUMMARY', durationText(this.entry)),
      {
        label: 'STATUS',
        lines: [{ text: translateStatus(status), colour: statusColour(status) }, ...decision.map((text) => ({ text }))],
      },
      fact('CREATED', dateAndTimeCommaSeperated(submittedAt)),
    ];
  }

  ngOnInit(): void {
    void this.fetchComments();
  }

  ngOnDestroy(): void {
    this.deregister();
  }

  show(tab: Tab): void {
    this.tab = tab;
    // Tabs are compared as objects, so callers must pass one of the fields and no copy. Going back
    // to the details clears the subtitle.
    this.subtitle = tab === this.details ? undefined : tab.title;
  }

  edit(): void {
    void this.states.go(State.ABSENCE_EDIT, { absenceId: this.entry.id });
  }

  async remove(): Promise<void> {
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'WITHDRAW_REQUEST',
      template: periodText(this.entry),
      okTextI18n: 'WITHDRAW',
      okType: 'button-assertive',
      cancelTextI18n: 'ABORT_FORM',
    });
    if (!isConfirmed) return;
    // Not awaited, so the user is back on the screen before while the server still works. The
    // catch has to hang on this promise, because nobody else would notice that it failed.
    this.dao.delete(this.entry).catch((failure: HTTPReject) => this.tellFailure(failure));
    void this.states.goBack();
  }

  /** The screen has gone back by now. */
  private tellFailure({ connectionFailed }: HTTPReject): void {
    const reason = translate(connectionFailed ? 'NETWORK_CONNECTION_REQUIRED' : 'UNEXPECTED_ERROR');
    this.toasts.showLongToast(`${label('WITHDRAW_REQUEST')} ${reason}`);
  }

  private async update(): Promise<void> {
    await this.dao.fetch();
    await this.fetchComments();
  }

  /** For the number on their tab. */
  private async fetchComments(): Promise<void> {
    await this.dao.fetchPart(this.entry, 'comments').catch(() => undefined); // the tab tries again
  }
}
