import { Component, EventEmitter, Input, OnDestroy, Output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Between two letters. A longer one would leave the old list under a quick thumb. */
const PAUSE_MS = 300;

/** `<search-field [(search)]="search" />`: tells what is searched for once the user has stopped typing. */
@Component({
  selector: 'search-field',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './SearchField.html',
  styleUrl: './SearchField.scss',
})
export class SearchField implements OnDestroy {
  @Input() search = '';
  /** What can be searched for. */
  @Input() placeholder: KeyOrText = 'SEARCH';
  @Output() readonly searchChange = new EventEmitter<string>();
  private pause?: ReturnType<typeof setTimeout>;

  onInput(event: Event): void {
    const { value } = event.target as HTMLInputElement;
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.searchChange.emit(value), PAUSE_MS);
  }

  ngOnDestroy(): void {
    clearTimeout(this.pause);
  }
}
