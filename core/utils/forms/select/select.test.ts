/*
 * Tests choosing from a list in two ways: by calling the dialog service directly, and through the
 * single and multiple choice fields of a form. Both run in one page that also holds the modal
 * host, where the dialogs appear. Timers are faked, so each step has to go through `settle`, which
 * renders, lets the time pass and renders again. The helpers find elements by selector and text,
 * as a user would, and the tests then compare the caller's entries with what came back.
 */
import { Component } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import * as _ from 'core/utils/_';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { UserCanceledException } from 'core/utils/errors/$error';
import { AnyChoice } from 'core/utils/forms/select/choices';
import { MultipleChoice } from 'core/utils/forms/select/MultipleChoice';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { ModalHost } from 'core/utils/modal/ModalHost';

@Component({
  imports: [FormsModule, ModalHost, MultipleChoice, SingleChoice],
  template: `
    <form #form="ngForm">
      <single-choice
        name="one"
        [(ngModel)]="one"
        [entries]="entries"
        [preload]="preload"
        (changed)="changes.push($event)"
        required
      />
      <multiple-choice name="several" [(ngModel)]="several" [entries]="zones" placeholder="Zones" required />
      <output>{{ form.valid }}</output>
    </form>
    <modal-host />
  `,
})
class Form {
  one?: AnyChoice;
  several?: AnyChoice[];
  /**
   * Undefined at first, so the field opens its dialog with the bound entries; a test sets it to
   * load others.
   */
  preload?: () => Promise<AnyChoice[]>;
  /**
   * Collects what the single field reports, including its starting value.
   */
  readonly changes: unknown[] = [];
  /**
   * Calls the function below, which is hoisted, so each form gets entries of its own that a test
   * may change.
   */
  readonly entries = entries();
  readonly zones = [
    new SelectEntry({ name: 'Nord', checked: true }),
    new SelectTextEntry({ name: 'Other', value: '' }),
  ];
}

/** A fixed choice that is checked, another one, and one in the user's own words. */
function entries(): [SelectEntry, SelectEntry, SelectTextEntry] {
  // The city stands only in the record behind the first entry, so a search for it shows that `ref`
  // is searched, too.
  return [
    new SelectEntry({ name: 'Water', checked: true, ref: { id: 7, city: 'Bonn' } }),
    new SelectEntry({ name: 'Fire', description: 'with smoke' }),
    new SelectTextEntry({ name: 'Something else' }),
  ];
}

describe('Choosing from a list', () => {
  let page: ComponentFixture<Form>;
  let form: Form;
  let element: HTMLElement;
  let dialog: SelectServiceModal;

  beforeAll(registerIcons);

  beforeEach(() => {
    // Faked before the page exists, so that timers started by its components are under control as
    // well.
    vi.useFakeTimers();
    page = TestBed.createComponent(Form);
    form = page.componentInstance;
    element = page.nativeElement as HTMLElement;
    dialog = TestBed.inject(SelectServiceModal);
  });

  afterEach(() => vi.useRealTimers());

  // Longer than the 300 ms after which the search has taken effect, so the default suits every
  // step but those that look at the waiting itself.
  async function settle(ms = 400): Promise<void> {
    page.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    page.detectChanges();
  }

  async function tap(selector: string, text = ''): Promise<void> {
    // An empty text is contained in every element, so the first match of the selector is tapped.
    const found = [...element.querySelectorAll<HTMLElement>(selector)].find((each) => each.textContent.includes(text));
    found!.click();
    await settle();
  }

  async function type(selector: string, text: string, ms?: number): Promise<void> {
    const input = element.querySelector<HTMLInputElement>(selector)!;
    input.value = text;
    // Setting the value from code raises no event, and the components would not notice it.
    input.dispatchEvent(new Event('input'));
    await settle(ms);
  }

  const names = () => [...element.querySelectorAll('select-dialog .title')].map((name) => name.textContent.trim());
  const apply = () => element.querySelector<HTMLElement & { disabled: boolean }>('footer ion-button')!;
  // The last button of the header closes the dialog; the first one, in the text pane, leads back
  // to the list.
  const close = () => tap('modal-header button:last-child');
  const numbered = (count: number) => _.range(count).map((n) => new SelectEntry({ name: `Gate ${n}` }));

  describe('in the dialog', () => {
    it('shows the entries by name, and writes the choice into the entry of the same identity', async () => {
      const list = entries();
      const choice = dialog.showDialog('', list);
      await settle();
      // By name, not in the order of the list, as no fixed order was asked for.
      expect(names()).toEqual(['Fire', 'Something else', 'Water']);
      await tap('select-dialog .title', 'Fire');
      const chosen = await choice;
      // A copy comes back; the caller's own entry is found by identity.
      expect(chosen).not.toBe(list[1]);
      expect(_.findInstance(list, chosen)).toBe(list[1]);
      // The former choice was reset to false. A text entry has no `checked`, hence undefined.
      expect(list.map((entry) => (entry as SelectEntry).checked)).toEqual([false, true, undefined]);
    });

    it('leaves the entries alone when it is closed without a choice', async () => {
      const list = entries();
      // The expectation is attached before the dialog is closed, so the rejection finds a handler
      // when it comes.
      const choice = expect(dialog.showMultipleChoiceDialog('', list, { fixedOrder: true })).rejects.toBeInstanceOf(
        UserCanceledException,
      );
      await settle();
      // The first box belongs to "Water", as the order is fixed. Its copy is unchecked, and
      // closing throws that away.
      await tap('select-dialog [type=checkbox]');
      await close();
      await choice;
      expect(list[0].checked).toBe(true);
    });

    it('drops a text that was typed before a fixed choice, and applies no blanks', async () => {
      const list = entries();
      const choice = dialog.showDialog('', list);
      await settle();
      await tap('select-dialog .title', 'Something else');
      await type('textarea', '  ');
      // Blanks are trimmed to an empty text, which is no choice.
      expect(apply().disabled).toBe(true);
      await type('textarea', ' a leak ');
      expect(apply().disabled).toBe(false);
      await tap('modal-header button');
      // Matches only when two items are marked: the text just typed, and "Water", which stays
      // checked until a choice is made.
      expect(element.querySelector('li:has(.marked) ~ li .marked')).not.toBeNull();
      await tap('select-dialog .title', 'Water');
      expect((await choice).name).toBe('Water');
      // Choosing "Water" has reset the text in the copies, and so in the caller's entry.
      expect(list[2].value).toBeUndefined();
    });

    it('opens on the text that was chosen last, and gives it without blanks', async () => {
      const list = entries();
      // "Water" is checked as well, but a chosen text takes precedence and opens its pane, so the
      // text area is there without a tap.
      list[2].value = 'a leak';
      const choice = dialog.showDialog('', list);
      await settle();
      await type('textarea', 'two leaks ');
      await tap('footer ion-button');
      expect(await choice).toMatchObject({ value: 'two leaks' });
      expect(list[2].value).toBe('two leaks');
      expect(list[0].checked).toBe(false);
    });

    it('gives an empty list when everything was unchecked, and writes an erased text back', async () => {
      const list = entries();
      const choice = dialog.showMultipleChoiceDialog('', list, { fixedOrder: true });
      await settle();
      // Nothing differs from the caller's entries yet.
      expect(apply().disabled).toBe(true);
      await type('textarea', 'a leak');
      await type('textarea', '');
      // The text went from undefined to "", which counts as a change although nothing is chosen by
      // it.
      expect(apply().disabled).toBe(false);
      await tap('select-dialog [type=checkbox]');
      await tap('footer ion-button');
      expect(await choice).toEqual([]);
      // The whole state is written back, not just what is chosen: the unchecked box as false, the
      // erased text as "".
      expect([list[0].checked, list[2].value]).toEqual([false, '']);
    });

    // The rows stand on both sides of two limits: from 6 entries on there is a search, from 8 on
    // the dialog is no longer fitted to its content. A fixed order removes the sorting, and a
    // hidden search takes the sorting with it.
    it.each([
      { count: 5, options: {}, search: false, sort: false, fitted: true },
      { count: 6, options: {}, search: true, sort: true, fitted: true },
      { count: 8, options: { fixedOrder: true }, search: true, sort: false, fitted: false },
      { count: 8, options: { hideSearch: true }, search: false, sort: false, fitted: false },
    ])('suits the length of the list: $count entries, $options', async ({ count, options, search, sort, fitted }) => {
      // The dialog is left open here; the handler keeps a late rejection from failing the run.
      dialog.showDialog('', numbered(count), options).catch(() => undefined);
      await settle();
      expect(!!element.querySelector('[type=search]')).toBe(search);
      expect(!!element.querySelector('.search .link')).toBe(sort);
      expect(!!element.querySelector('.fitted')).toBe(fitted);
    });

    it('finds a text anywhere in an entry and its record a moment after the last key, and reverses the order', async () => {
      const list = [...entries(), ...numbered(4)];
      dialog.showDialog('', list).catch(() => undefined);
      await settle();
      await type('[type=search]', 'BONN', 200);
      // All 7 entries, 3 and 4, are still listed 200 ms after the last key.
      expect(names()).toHaveLength(7);
      await settle(100);
      // After 300 ms in all, "BONN" has found the city in the record of "Water", whatever the
      // case.
      expect(names()).toEqual(['Water']);
      // The identity of an entry lies under `$s`, which the search skips, so typing it finds
      // nothing.
      await type('[type=search]', list[0].$s.h, 300);
      expect(element.querySelector('.list')!.textContent).toContain('No entries found');
      await type('[type=search]', 'gate', 300);
      await tap('.search .link');
      // Reversing keeps the search: the four gates turn round, and the other entries stay hidden.
      expect(names()).toEqual(['Gate 3', 'Gate 2', 'Gate 1', 'Gate 0']);
    });
  });

  describe('in a form', () => {
    const shown = (selector: string) => element.querySelector(selector)!.textContent.trim();

    it('starts with what is chosen already; an erased text is no answer', async () => {
      await settle();
      expect(form.one).toBe(form.entries[0]);
      // One report for the start. Going from no value to no value, as when the form first writes
      // its empty one, is not reported.
      expect(form.changes).toEqual([form.entries[0]]);
      // The second zone has an empty text, which does not count as chosen.
      expect(form.several).toEqual([form.zones[0]]);
      expect([shown('single-choice'), shown('multiple-choice'), shown('output')]).toEqual(['Water', 'Nord', 'true']);
    });

    it('unchecks the entries and reports it when the answer is taken away from outside', async () => {
      await settle();
      form.one = undefined;
      await settle();
      // The field resets its entries to undefined, whereas the dialog sets them to false.
      expect(form.entries[0].checked).toBeUndefined();
      // One for the starting value and one for its removal.
      expect(form.changes).toHaveLength(2);
      expect(shown('output')).toBe('false');
    });

    it('lacks an answer when everything was unchecked', async () => {
      await settle();
      await tap('multiple-choice button');
      await tap('select-dialog [type=checkbox]');
      await tap('footer ion-button');
      // The empty list does become the answer, but the required validator treats it as missing.
      expect(form.several).toEqual([]);
      expect([shown('multiple-choice'), shown('output')]).toEqual(['Zones', 'false']);
    });

    it('loads its entries each time, and stays as it is when that fails', async () => {
      // The error ends in the `catch` of `open`, before a dialog is asked for.
      form.preload = () => Promise.reject(new Error('offline'));
      await settle();
      await tap('single-choice button');
      expect(element.querySelector('select-dialog')).toBeNull();

      // Opening again after the failure shows that the field is no longer held as open. The loaded
      // entries replace those of the field, not the ones of the form.
      form.preload = () => Promise.resolve(numbered(2));
      await settle();
      await tap('single-choice button');
      await tap('select-dialog .title', 'Gate 1');
      expect(form.one?.name).toBe('Gate 1');
    });
  });
});
