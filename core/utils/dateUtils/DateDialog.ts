import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import * as _ from 'core/utils/_';
import { Dayjs, dayjs } from 'core/utils/helpers/dayjs';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export const CALENDAR_DATE = 'YYYY-MM-DD';

/** All as "YYYY-MM-DD". */
export interface DateDialogParams {
  selected?: string;
  earliest?: string;
  latest?: string;
}

interface Day {
  date: string;
  number: number;
  name: string;
  isOffered: boolean;
}

const WEEKDAYS = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'] as const;
const MONTHS = [
  'JANUARY',
  'FEBRUARY',
  'MARCH',
  'APRIL',
  'MAY',
  'JUNE',
  'JULY',
  'AUGUST',
  'SEPTEMBER',
  'OCTOBER',
  'NOVEMBER',
  'DECEMBER',
] as const;
const STEPS = [
  { icon: 'chevron-back', months: -1 },
  { icon: 'chevron-forward', months: 1 },
];
/** How far the list of years reaches when nothing bounds it: a date of birth, a card that is valid for long. */
const YEARS_BACK = 100;
const YEARS_AHEAD = 20;

/** A month of days to tap. Closes with the picked one. */
@Component({
  selector: 'date-dialog',
  imports: [IonButton, IonIcon, ModalHeader, TranslatePipe],
  templateUrl: './DateDialog.html',
  styleUrl: './DateDialog.scss',
})
export class DateDialog {
  readonly modal = inject<ModalHandle<DateDialogParams, string>>(ModalHandle);
  readonly WEEKDAYS = WEEKDAYS;
  readonly MONTHS = MONTHS;
  readonly STEPS = STEPS;
  readonly today = dayjs().format(CALENDAR_DATE);
  readonly years: number[];
  month!: Dayjs;
  /** Of the month; the first one begins after as many empty places. */
  days: Day[] = [];
  emptyPlaces: number[] = [];

  constructor() {
    const { selected, earliest, latest } = this.modal.p;
    const start = dayjs(selected ?? latest);
    const thisYear = dayjs().year();
    const first = earliest ? dayjs(earliest).year() : Math.min(thisYear - YEARS_BACK, start.year());
    const last = latest ? dayjs(latest).year() : Math.max(thisYear + YEARS_AHEAD, start.year());
    this.years = _.range(first, last + 1);
    this.show(start);
  }

  /** The month of the day, or the nearest one that has a day to pick. */
  show(wanted: Dayjs): void {
    const { earliest, latest } = this.modal.p;
    const asked = wanted.format(CALENDAR_DATE);
    const nearest = earliest && asked < earliest ? earliest : latest && asked > latest ? latest : asked;
    this.month = dayjs(nearest).startOf('month');
    // Weeks begin on Monday.
    this.emptyPlaces = _.range((this.month.day() + 6) % 7);
    this.days = _.range(this.month.daysInMonth()).map((index) => {
      const day = this.month.add(index, 'day');
      const date = day.format(CALENDAR_DATE);
      return { date, number: index + 1, name: day.format('dddd, LL'), isOffered: this.isOffered(date) };
    });
  }

  isOffered(date: string): boolean {
    const { earliest, latest } = this.modal.p;
    return (!earliest || date >= earliest) && (!latest || date <= latest);
  }

  /** Whether a month has a day to pick. */
  isReachable(month: Dayjs): boolean {
    const { earliest, latest } = this.modal.p;
    return (
      this.years.includes(month.year()) &&
      (!earliest || month.endOf('month').format(CALENDAR_DATE) >= earliest) &&
      (!latest || month.startOf('month').format(CALENDAR_DATE) <= latest)
    );
  }

  nameOf(month: Dayjs): string {
    return `${translate(MONTHS[month.month()])} ${month.year()}`;
  }
}
