interface Entry {
  label: string;
  text?: string;
  /** How the app learns that it was started from here. */
  start?: Start;
}

/** What the phone's system started the app with. */
export interface Start {
  /** The id of a tapped notification. */
  notice?: string;
  /** What became of the picture that the user was taking when the app ended. */
  picture?: 'taken' | 'cancelled';
}

/** It comes with the address, where the app is not to see it. */
export function takeStart(): Start {
  const start = Object.fromEntries(new URLSearchParams(location.hash.slice(1))) as Start;
  if (start.notice || start.picture) history.replaceState(history.state, '', location.pathname + location.search);
  return start;
}

/** In place of the app's page, which is gone with all that ran in it. Each entry starts the app. */
export function showHomeScreen(entries: Entry[]): void {
  const page = document.implementation.createHTMLDocument('Phone');
  const style = page.createElement('style');
  style.textContent = STYLE;
  page.head.append(style);
  page.documentElement.lang = 'en';
  for (const { label, text, start = {} } of [...entries, { label: 'Open Quillmaren' } as Entry]) {
    const link = page.createElement('a');
    const mark = new URLSearchParams(start as Record<string, string>).toString();
    link.href = location.origin + location.pathname + location.search + (mark && `#${mark}`);
    link.append(Object.assign(page.createElement('strong'), { textContent: label }), text ?? '');
    page.body.append(link);
  }
  const content = new Blob([page.documentElement.outerHTML], { type: 'text/html' });
  location.replace(URL.createObjectURL(content));
}

const STYLE = `
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; gap: 12px; background: #101418;
    font: 16px/1.4 system-ui, sans-serif; }
  a { display: grid; width: 280px; box-sizing: border-box; padding: 14px 20px; border-radius: 12px; background: #e8eaed;
    color: #101418; text-decoration: none; }
`;
