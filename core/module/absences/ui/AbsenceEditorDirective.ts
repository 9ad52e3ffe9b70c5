/*
 * Lets the user enter or change an absence, and has the server work out its cost before it can be
 * saved. ngOnInit picks the absence to work on: a copy of the entry, one left over from an
 * interrupted photo, or a new one. Changes of type or time run through verifyDates, which drops
 * the old answer, checks the period and asks anew. The answer fills diff, holidays and daysLeft,
 * and canSave depends on them and on error. Saving emits submitted on success and otherwise leaves
 * the form open with a reason.
 */
import { Component, EventEmitter, Input, OnDestroy, OnInit, Output, ViewChild, inject } from '@angular/core';
import { FormsModule, NgForm } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircleOutline } from 'ionicons/icons';
import { Absence, type AbsenceTime } from 'core/module/absences/Absence';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { normalizeDate } from 'core/module/absences/AbsenceMapper';
import type { AbsenceSimulation } from 'core/module/absences/AbsenceRecord';
import { AbsenceCategory, type AbsenceType } from 'core/module/absences/AbsenceType';
import { calendarDay, countText } from 'core/module/absences/ui/absenceTexts';
import { Status } from 'core/module/status/Status';
import * as _ from 'core/utils/_';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { PictureSessionStorage } from 'core/utils/camera/PictureSessionStorage';
import { DatePickerField } from 'core/utils/dateUtils/DatePickerField';
import { TimePickerField } from 'core/utils/dateUtils/TimePickerField';
import { ImageField } from 'core/utils/forms/image/ImageField';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { dayjs } from 'core/utils/helpers/dayjs';
import { type Fact, fact, FactList } from 'core/utils/lists/FactList';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Repeater } from 'core/utils/repeater/Repeater';
import { RepeaterDirective } from 'core/utils/repeater/RepeaterDirective';
import { ToastService } from 'core/utils/toast/ToastService';
import { type KeyOrText, translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ alertCircleOutline });

/**
 * The times that a new absence begins with, and that resetTime puts back.
 */
const START_TIME = '11:00';
const END_TIME = '19:00';
const SIMULATION_TIMEOUT_MS = 15_000;

/** The form of an absence. It asks the server what every change would cost. */
@Component({
  selector: 'absence-editor',
  imports: [
    DatePickerField,
    FactList,
    FormsModule,
    ImageField,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    RepeaterDirective,
    SingleChoice,
    TimePickerField,
    TranslatePipe,
  ],
  templateUrl: './AbsenceEditorDirective.html',
  styleUrl: './AbsenceEditorDirective.scss',
})
export class AbsenceEditorDirective implements OnInit, OnDestroy {
  /** The absence to change; without one the form asks for a new one. */
  @Input() entry?: Absence;
  @Output() readonly submitted = new EventEmitter<void>();
  @ViewChild(NgForm) readonly form!: NgForm;
  /** What the user changes: the listed one stays as the server knows it. */
  absence!: Absence;
  /**
   * The values are the very objects in absence.start and absence.end, not copies. A change on
   * either side is seen on the other, so these two must be changed in place and not replaced.
   */
  moments: { label: KeyOrText; value: AbsenceTime }[] = [];
  type?: SelectEntry;
  /** Days that it costs; not set while nobody knows. */
  diff?: number;
  holidays: AbsenceSimulation['holidays'] = [];
  /** Days of leave that would be left. */
  daysLeft?: number;
  /** One that another try could mend does not keep the user from trying. */
  error?: { text: string; mayTryAgain?: boolean };
  private readonly dao = inject(AbsenceDAO);
  private readonly locker = inject(AsyncActionLocker);
  private readonly photographed = inject(PictureSessionStorage);
  private readonly pictures = inject(PictureService);
  private readonly toasts = inject(ToastService);
  /**
   * The absence is read at each attempt, so a repeated question carries what is entered by then.
   * From the second attempt on, the DAO is told that the phone asks by itself and not the user.
   */
  readonly repeater: Repeater<AbsenceSimulation> = new Repeater((canceller) =>
    this.dao.simulate(this.absence, this.repeater.attempts > 1, canceller),
  );
  /**
   * Marks the run whose answer may still be used; not set when there is none.
   */
  private latest?: symbol;

  readonly loadTypes = () =>
    this.locker.load(
      async (canceller) => {
        const types = await this.dao.getAbsenceTypes(canceller);
        // The types are compared by id, as the absence may hold another object for the same type.
        return types.map((ref) => new SelectEntry({ name: ref.name, ref, checked: ref.id === this.absence.type?.id }));
      },
      { stopProgressOnSuccess: true, showToastOnLostConnection: true },
    );

  get editMode(): boolean {
    return !!this.entry;
  }

  get canSave(): boolean {
    // A cost of 0 days is a known cost, hence the comparison with undefined. An error without
    // mayTryAgain, such as an overlap, locks the button until a change makes verifyDates clear it.
    return !!this.absence.type && this.diff !== undefined && (!this.error || !!this.error.mayTryAgain);
  }

  get isVacation(): boolean {
    return isVacation(this.absence.type);
  }

  get facts(): Fact[] {
    const { diff = 0, holidays, daysLeft } = this;
    const days = _.sortBy(holidays, ['date']).map(({ date, name }) => ({ text: `${calendarDay(date)} | ${name}` }));
    // An illness may have daysLeft too, but for anything that is no leave the line stays empty.
    const left = this.isVacation && daysLeft !== undefined ? countText(daysLeft) : undefined;
    return [
      fact('ABSENCE_SUMMARY', countText(diff)),
      { label: 'INCLUDED_HOLIDAYS', lines: days.length ? [{ text: countText(days.length) }, ...days] : [] },
      {
        label: 'VACATION_LEFT',
        lines: left ? [{ text: left, colour: daysLeft! < 0 ? 'energized' : undefined }] : [],
      },
    ];
  }

  ngOnInit(): void {
    // The entry wins over an interrupted absence, which is looked for just when a new one is asked
    // for. The rest of this method builds on the absence chosen here, so this comes first.
    this.absence = this.entry ? copyOf(this.entry) : (this.findInterrupted() ?? newAbsence());
    this.moments = [
      { label: 'STARTS_AT', value: this.absence.start },
      { label: 'ENDS_AT', value: this.absence.end },
    ];
    const { type: ref } = this.absence;
    if (ref) this.type = new SelectEntry({ name: ref.name, ref });
    this.verifyDates();
  }

  ngOnDestroy(): void {
    this.forgetSimulation();
  }

  onTypeSelect(type?: SelectEntry | null): void {
    // Closing the choice without an answer keeps the type chosen before.
    if (!type) return;
    this.type = type;
    this.absence.type = type.ref as AbsenceType;
    this.verifyDates();
  }

  resetTime(): void {
    this.absence.start.time = START_TIME;
    this.absence.end.time = END_TIME;
    this.verifyDates();
  }

  /**
   * Has to run after every change of the absence, as it alone renews the ISO moments and the
   * simulation.
   */
  verifyDates(): void {
    const { start, end } = this.absence;
    // Dates such as 2027-03-02 sort as text in the order of the calendar. With a start on
    // 2027-03-02 and an end on 2027-03-01, the end moves to 2027-03-02. This has to come before
    // updateISO, so that the moments are made from the corrected date.
    if (end.date! < start.date!) end.date = start.date;
    this.absence.updateISO();
    // Comes before the check, so that an impossible period has no cost either and an answer still
    // under way cannot fill it in.
    this.forgetSimulation();
    // The dates are in order by now, so what is left are times on the same day, such as 11:00 to
    // 10:00.
    this.error = end.iso! < start.iso! ? { text: translate('END_BEFORE_START') } : undefined;
    if (!this.error) void this.simulate();
  }

  async save(): Promise<void> {
    try {
      const isSaved = await this.locker.load(
        async (canceller) => {
          await (this.editMode ? this.dao.edit(this.absence, canceller) : this.dao.submit(this.absence, canceller));
          return true;
        },
        { stopProgressOnSuccess: true },
      );
      // Emitted just when the action has come through to its true; the parent leaves the screen on
      // it.
      if (isSaved) this.submitted.emit();
    } catch (failure) {
      this.tellFailure(failure);
    }
  }

  /** Android may have ended the app behind its camera: what was entered has waited with the picture. */
  private findInterrupted(): Absence | undefined {
    const absence = this.photographed.get();
    // What was kept with the picture need not be an absence, and anything else is passed over.
    if (!(absence instanceof Absence)) return undefined;
    // Not awaited, so the form opens at once; the picture is added to the same object later.
    void this.takeLatePicture(absence);
    return absence;
  }

  private async takeLatePicture(absence: Absence): Promise<void> {
    // The tag is compared as an object, so it has to be the one that the storage gave out.
    const picture = await this.pictures.getCachedImage((tag) => (tag === absence ? absence : undefined));
    if (picture) absence.attachments = [...(absence.attachments ?? []), new Image({ path: picture.path })];
    // Runs without a picture too, because the restored entries are themselves unsaved. The form is
    // a view child and not there yet during ngOnInit, so this has to stay behind the await.
    this.form.control.markAsDirty(); // it is not left without the question
  }

  /** The newest change counts: an answer to an earlier one says nothing any more. */
  private async simulate(): Promise<void> {
    if (!this.absence.type) return;
    const run = (this.latest = Symbol());
    // A failed or cancelled run ends as undefined. The cost then stays unknown and canSave stays
    // false.
    const answer = await this.repeater.repeat({ timeout: SIMULATION_TIMEOUT_MS }).catch(() => undefined);
    // Another change may have come during the wait; its run has put its own symbol into latest,
    // and this answer is dropped.
    if (!answer || run !== this.latest) return;
    this.diff = answer.durationDays;
    this.holidays = answer.holidays;
    const { summary } = this.dao.list();
    // With 0 days left, an old leave of 5 days and a new cost of 4, this gives 0 + 5 - 4 = 1.
    // Without a known number of days left it stays unset, and nothing is refused below.
    if (summary?.daysLeft !== undefined) this.daysLeft = summary.daysLeft + spentBy(this.entry) - this.diff;
    // Using up the last day is fine: 0 passes and -1 does not.
    if (this.isVacation && this.daysLeft !== undefined && this.daysLeft < 0) {
      this.error = { text: translate('NO_VACATION_CONTINGENT') };
    }
  }

  private forgetSimulation(): void {
    // Taking the mark away makes simulate ignore even an answer that has arrived but not been
    // handled yet.
    this.latest = this.diff = this.daysLeft = undefined;
    this.repeater.cancel();
  }

  private tellFailure(failure: unknown): void {
    // The failures handled here carry a code in stack. An ordinary error has its stack trace
    // there, which matches no code and ends in the last branch.
    const reason = _.get(failure, 'stack') as unknown;
    if (_.get(failure, 'connectionFailed')) this.toasts.showLongToast('NETWORK_CONNECTION_REQUIRED');
    else if (reason === 'ABSENCE_OVERLAP') this.error = { text: overlapText(failure) };
    else if (reason === 'NOT_ALLOWED') this.error = { text: translate('NO_VACATION_CONTINGENT') };
    else this.error = { text: translate('UNEXPECTED_ERROR'), mayTryAgain: true };
  }
}

function newAbsence(): Absence {
  const date = dayjs().format('YYYY-MM-DD');
  return new Absence({ start: { date, time: START_TIME }, end: { date, time: END_TIME }, wholeDay: true });
}

/** The phone may have come to another time zone since the absence was loaded. */
function copyOf(absence: Absence): Absence {
  // Status and duration are not copied, so spentBy has to be given the listed entry and not this
  // copy.
  const { id, type, notes, wholeDay, start, end } = absence;
  // A whole day keeps its date and is copied by the spread, so that edits do not reach the listed
  // absence. Other moments are built anew from their ISO value.
  const [from, to] = [start, end].map((moment) => (wholeDay ? { ...moment } : normalizeDate(false, moment.iso)));
  return new Absence({ id, type, notes, wholeDay, start: from, end: to });
}

/** The days of leave that come back when the absence is changed. */
function spentBy({ type, status, duration }: Partial<Absence> = {}): number {
  // Leave that is still waiting for a decision counts as spent too; just rejected and deleted
  // leave does not.
  const isSpent = isVacation(type) && status !== Status.REJECTED && status !== Status.DELETED;
  return isSpent ? (duration?.days ?? 0) : 0;
}

function isVacation(type?: AbsenceType): boolean {
  return type?.category === AbsenceCategory.VACATION;
}

/** The server usually tells what is in the way. */
function overlapText(failure: unknown): string {
  const text = translate('ABSENCE_OVERLAP_WARNING');
  // If any step of the path is missing the result is undefined, and the warning stands without
  // dates.
  const other = _.get(failure, 'data.error.additional.absences[0]') as { start: string; stop: string } | undefined;
  return other ? `${text}: ${_.dateString(other.start)} - ${_.dateString(other.stop)}` : text;
}
