import { isAppInFront, onFrontChange } from 'phone/screen/front';
import { show } from 'phone/screen/show';

interface Notice {
  title: string;
  text?: string;
}

/** While the user looks at something else than the app, its notices lie on the screen. Gives what draws them anew. */
export function drawNotices<T extends Notice>(shown: () => T[], tap: (notice: T) => void): () => void {
  let area: HTMLElement | undefined;
  const draw = () => {
    const notices = isAppInFront() ? [] : shown();
    if (!area && !notices.length) return;
    if (!area) {
      area = Object.assign(document.createElement('div'), { className: 'notices' });
      show(area);
    }
    area.replaceChildren(...notices.map((notice) => card(notice, () => tap(notice))));
  };
  onFrontChange(draw);
  return draw;
}

function card({ title, text }: Notice, onclick: () => void): HTMLElement {
  const button = Object.assign(document.createElement('button'), { onclick });
  button.append(Object.assign(document.createElement('strong'), { textContent: title }), text ?? '');
  return button;
}
