import { AfterContentInit, Directive, EventEmitter, Input, Output, inject } from '@angular/core';
import { BoundField } from 'core/utils/forms/BoundField';
import { AnyChoice, isText } from 'core/utils/forms/select/choices';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { KeyOrText } from 'core/utils/translation/translate';

/**
 * Base of the fields whose answer is chosen from a list. The entries carry the answer, too: the field starts with what
 * is chosen there, and the dialog writes into them.
 */
@Directive()
export abstract class ChoiceField<T> extends BoundField<T> implements AfterContentInit {
  @Input() entries: AnyChoice[] = [];
  @Input() modalTitle: KeyOrText = '';
  @Input() placeholder = '';
  /** After every change, also one from outside and the one with which the field starts. */
  @Output() readonly changed = new EventEmitter<T | null | undefined>();
  protected readonly dialog = inject(SelectServiceModal);
  protected readonly isText = isText;
  private isOpen = false;

  /** What the field shows first. */
  protected abstract initial(): T | undefined;
  protected abstract ask(): Promise<T>;

  ngAfterContentInit(): void {
    // The form hands over its value on the same turn, just before.
    void Promise.resolve().then(() => this.take(this.initial()));
  }

  override writeValue(value: T | null): void {
    const before = this.value;
    super.writeValue(value);
    if (value !== before) this.valueChanged(before);
  }

  async open(): Promise<void> {
    if (this.isOpen) return;
    this.isOpen = true;
    try {
      this.take(await this.ask());
    } catch {
      // Closed without a choice, or nothing to choose from: the answer stays.
    } finally {
      this.isOpen = false;
    }
  }

  protected valueChanged(before?: T | null): void {
    if (this.value || before) this.changed.emit(this.value);
  }

  private take(value?: T): void {
    const before = this.value ?? undefined;
    if (value === before) return;
    this.answer(value);
    this.valueChanged(before);
  }
}
