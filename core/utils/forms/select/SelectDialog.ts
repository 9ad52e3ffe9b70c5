/*
 * Shows the choices in one of two panes, the list or the text being written, and closes the modal
 * with what was chosen. The user's changes go into `copies`; `entries` serves for comparison, so
 * leaving the dialog discards them. A single choice ends in `choose`, which resets the other
 * copies, and a multiple one in `apply`, which collects what is chosen. Search and order only
 * affect `shown`.
 */
import { Component, ElementRef, ViewChild, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { arrowDown, arrowUp } from 'ionicons/icons';
import {
  AnyChoice,
  deselectSingleChoice,
  isChosen,
  isText,
  listChanged,
  shownChoices,
} from 'core/utils/forms/select/choices';
import { FreeText } from 'core/utils/forms/select/FreeText';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { SearchField } from 'core/utils/search/SearchField';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ arrowDown, arrowUp });

export interface SelectDialogParams {
  title: KeyOrText;
  /** The caller's own, untouched here. */
  entries: readonly AnyChoice[];
  /** What the user changes, in the same order. */
  copies: readonly AnyChoice[];
  isMultiple: boolean;
  fixedOrder: boolean;
  hideSearch: boolean;
}

/**
 * Five entries are shown without a search field, six with one.
 */
const SEARCH_FROM = 6;

/** Choices to tap (one) or to check (several), and a pane in which a choice in the user's own words is written. */
@Component({
  selector: 'select-dialog',
  imports: [
    FormsModule,
    FreeText,
    IonButton,
    IonIcon,
    LongList,
    ModalHeader,
    SearchField,
    TapRow,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './SelectDialog.html',
  styleUrl: './SelectDialog.scss',
})
export class SelectDialog {
  readonly modal = inject<ModalHandle<SelectDialogParams, AnyChoice[]>>(ModalHandle);
  readonly isText = isText;
  readonly isChosen = isChosen;
  /**
   * Reads `modal`, which therefore has to be declared above it.
   */
  readonly hasSearch = !this.modal.p.hideSearch && this.modal.p.copies.length >= SEARCH_FROM;
  shown: readonly AnyChoice[] = [];
  /** The text that is being written, when only one choice is asked for. */
  edited?: SelectTextEntry;
  isReversed = false;
  canApply = false;
  search = '';
  /** No pane moves while the dialog opens. */
  hasSwitched = false;
  @ViewChild('content') private readonly content?: ElementRef<HTMLElement>;

  constructor() {
    const { copies, isMultiple } = this.modal.p;
    // A text chosen earlier opens its own pane at once. With several choices there is no such pane
    // to start in.
    if (!isMultiple) this.edited = copies.filter(isText).find(isChosen);
    this.refresh();
  }

  searchFor(text: string): void {
    this.search = text.trim();
    this.refresh();
  }

  reverse(): void {
    this.isReversed = !this.isReversed;
    this.refresh();
  }

  tap(entry: AnyChoice): void {
    if (isText(entry)) return this.edit(entry);
    // Checked first, as `choose` leaves the given entry as it is and resets the others.
    entry.checked = true;
    this.choose(entry);
  }

  edit(entry?: SelectTextEntry): void {
    this.edited = entry;
    // Set here and not in the constructor, so a dialog that opens on a text does not count as
    // switched.
    this.hasSwitched = true;
    // What had the focus is gone with the other pane.
    setTimeout(() => {
      const pane = this.content?.nativeElement;
      // The timeout lets the new pane be rendered first. The focus goes to its text area, or to
      // the pane itself when it has none.
      (pane?.querySelector('textarea') ?? pane)?.focus();
    });
  }

  choose(entry: AnyChoice): void {
    // Has to happen before closing: the service then writes all copies back, place by place, and a
    // copy still checked would leave two entries chosen.
    deselectSingleChoice(this.modal.p.copies, entry);
    this.modal.close([entry]);
  }

  change(): void {
    // Compares with the caller's entries, so checking and unchecking again ends as no change. A
    // text typed and erased is "" where it was undefined, and does count.
    this.canApply = listChanged(this.modal.p.entries, this.modal.p.copies);
  }

  apply(): void {
    // May be an empty list, which the service accepts as an answer, unlike closing without a
    // result.
    this.modal.close(this.modal.p.copies.filter(isChosen));
  }

  private refresh(): void {
    const { copies, fixedOrder } = this.modal.p;
    // Starts from all copies each time, so a shorter search brings back entries that a longer one
    // had hidden.
    this.shown = shownChoices(copies, { search: this.search, isReversed: this.isReversed, fixedOrder });
  }
}
