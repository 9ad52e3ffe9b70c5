/*
 * Builds a modal question from plain DOM elements, lays it over the page through `show`, and hands
 * back a promise together with a function that removes it. A click on a button takes the veil away
 * first and then resolves the promise with the value listed under that label.
 */
import { show } from 'phone/screen/show';

interface Question<T> {
  title: string;
  text?: string;
  picture?: string;
  /** What each button answers. */
  choices: Record<string, T>;
}

interface Asked<T> {
  answer: Promise<T>;
  /** Takes the dialog away; there is no answer then. */
  close: () => void;
}

/** A dialog of the phone's system, above the app. */
export function ask<T>({ title, text, picture, choices }: Question<T>): Asked<T> {
  const veil = document.createElement('div');
  veil.className = 'veil';
  const dialog = document.createElement('div');
  dialog.className = 'dialog';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-label', title);
  dialog.append(line('strong', title), line('p', text ?? ''));
  if (picture) dialog.append(Object.assign(document.createElement('img'), { src: picture, alt: '' }));
  veil.append(dialog);
  const close = show(veil);
  const answer = new Promise<T>((resolve) => {
    // With empty `choices` the dialog has no button, and only `close` can take it away.
    for (const [label, choice] of Object.entries(choices)) {
      const button = line('button', label);
      button.onclick = () => {
        close();
        resolve(choice);
      };
      dialog.append(button);
    }
  });
  return { answer, close };
}

function line(tag: 'strong' | 'p' | 'button', text: string): HTMLElement {
  // Set as `textContent`, so markup in a title or label appears as plain characters.
  return Object.assign(document.createElement(tag), { textContent: text });
}
