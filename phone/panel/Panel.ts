/*
 * Draws the control groups as HTML and keeps them in step with the phone. Drawing a control that
 * shows state also stores a refresher, and a timer runs these refreshers against the current
 * phone. In the other direction, a click or change goes through one method that fetches the phone
 * afresh, runs the work and shows its error as a message. No phone is kept between calls, because
 * a restart replaces it.
 */
import { type Control, type Group, groups } from 'phone/panel/controls';
import type { Phone } from 'phone/Phone';

const REFRESH_MS = 250;
const LAST_LINES = 5;

/** Switches and buttons beside the phone. It looks at the phone now and then, so nothing has to tell it of changes. */
export class Panel {
  readonly element = make('aside', { className: 'panel', ariaLabel: 'The simulated phone' });
  private readonly message = make('p', { className: 'message', role: 'status' });
  /**
   * Filled while the controls are drawn, then run in that order at each tick of the timer.
   */
  private readonly refreshers: ((phone: Phone) => void)[] = [];
  private lastControl = 0;

  /** The phone changes with every start of its page; while it is away there is none. */
  constructor(
    isAndroid: boolean,
    private readonly phone: () => Phone | undefined,
    restart: () => void,
  ) {
    const sections = groups.filter((group) => isAndroid || !group.androidOnly).map((group) => this.draw(group));
    const columns = make('div', { className: 'columns' });
    columns.append(...sections, this.drawRestart(restart));
    this.element.append(columns, this.message);
    // The first refresh comes after 250 ms; until then switches and choices show the browser's
    // defaults.
    setInterval(() => this.refresh(), REFRESH_MS);
  }

  private refresh(): void {
    const phone = this.phone();
    // While there is no phone, the whole panel takes neither clicks nor focus, and the controls
    // keep their last values.
    this.element.inert = !phone;
    if (phone) for (const refresh of this.refreshers) refresh(phone);
  }

  private run(work: (phone: Phone) => unknown): void {
    const phone = this.phone();
    if (!phone) return;
    this.message.textContent = '';
    // An error of work that ends late still appears here, even if another control has cleared the
    // message meanwhile.
    const tell = (error: unknown) => (this.message.textContent = (error as Error).message);
    // Calling the work inside the promise turns a plain throw into a rejection, so one handler
    // serves both synchronous and asynchronous work.
    new Promise((resolve) => resolve(work(phone))).catch(tell);
  }

  private draw({ title, controls, startsColumn }: Group): HTMLElement {
    const section = make('section', { className: startsColumn ? 'next-column' : '' });
    section.append(make('h2', { textContent: title }), ...controls.map((control) => this.drawControl(control)));
    return section;
  }

  /**
   * Switches, choices and lists leave a refresher behind; buttons and fields do not, so a refresh
   * never overwrites typed text.
   */
  private drawControl(control: Control): HTMLElement {
    switch (control.kind) {
      case 'button':
        return this.button(control.label, control.run);
      case 'switch': {
        const box = make('input', { type: 'checkbox' });
        box.onchange = () => this.run((phone) => control.set(phone, box.checked));
        // Setting the property from code fires no change event, so a refresh does not write the
        // value back to the phone.
        this.refreshers.push((phone) => (box.checked = control.get(phone)));
        return labelled(control.label, box);
      }
      case 'choice': {
        const select = make('select');
        // Only the shown text is put in words; the option's value stays the name that the phone
        // knows.
        select.append(...control.options.map((option) => new Option(inWords(option), option)));
        select.onchange = () => this.run((phone) => control.set(phone, select.value));
        this.refreshers.push((phone) => {
          const value = control.get(phone);
          // The phone may hold a value that is not offered, such as a battery level of 73. Without
          // an option for it the select would go blank.
          if (!control.options.includes(value) && select.value !== value) select.add(new Option(value));
          // A select in use keeps its value, or the refresh would change it under the user's hand.
          if (document.activeElement !== select) select.value = value;
        });
        return labelled(control.label, select);
      }
      case 'field':
        return this.drawField(control);
      case 'list': {
        const list = make('ul');
        this.refreshers.push((phone) => {
          const lines = control.lines(phone).slice(-LAST_LINES);
          // The text drawn last is kept on the element, so an unchanged list is not rebuilt four
          // times a second.
          if (lines.join('\n') === list.dataset['lines']) return;
          list.dataset['lines'] = lines.join('\n');
          list.replaceChildren(...lines.map((textContent) => make('li', { textContent })));
        });
        return labelled(control.label, list);
      }
    }
  }

  private drawField({ label, start, suggestions = {}, actions }: Extract<Control, { kind: 'field' }>): HTMLElement {
    // The input finds its suggestions by id, so each field needs one of its own.
    const names = make('datalist', { id: `suggestions-${++this.lastControl}` });
    names.append(...Object.entries(suggestions).map(([value, text]) => new Option(text, value)));
    const input = make('input', { value: start });
    // The list property of an input is read-only, so make cannot set it.
    input.setAttribute('list', names.id);
    // A list of suggestions shows only what fits the text, so a look at all of them needs an empty field.
    input.onfocus = () => input.select();
    const row = labelled(label, input);
    row.append(names);
    const buttons = make('div', { className: 'actions' });
    // The text is read at the click, so each action gets what stands in the field then.
    buttons.append(...actions.map((action) => this.button(action.label, (phone) => action.run(phone, input.value))));
    const field = make('div', { className: 'field' });
    field.append(row, buttons);
    return field;
  }

  private button(textContent: string, run: (phone: Phone) => unknown): HTMLElement {
    const button = make('button', { textContent, type: 'button' });
    button.onclick = () => this.run(run);
    return button;
  }

  private drawRestart(restart: () => void): HTMLElement {
    const section = make('section');
    const erase = (phone: Phone) => {
      // The restart waits until the erasing has succeeded; a refusal leaves everything as it is.
      if (confirm('Erase the phone with all its data?')) void phone.erase().then(restart);
    };
    section.append(this.button('Restart the app', restart), this.button('Erase the phone', erase));
    return section;
  }
}

export function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  properties: Partial<HTMLElementTagNameMap[K]> = {},
): HTMLElementTagNameMap[K] {
  // These are DOM properties, not attributes, hence className and textContent.
  return Object.assign(document.createElement(tag), properties);
}

/** "deniedOnce" is "denied once". */
function inWords(name: string): string {
  return name.replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);
}

function labelled(text: string, control: HTMLElement): HTMLElement {
  const label = make('label');
  // The control lies inside its label, so a click on the text reaches it without an id.
  label.append(make('span', { textContent: text }), control);
  return label;
}
