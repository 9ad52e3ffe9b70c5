/**
 * Keeps one shadow root on the page for all that the phone's system shows. The first call of
 * `show` creates it with its style sheet, later calls append to the same one, and each gives back
 * a function that removes just its own element. The shadow root keeps the app's selectors from
 * matching in here, and these from matching in the app.
 */
const STYLE = `
  :host { all: initial; position: fixed; inset: 0; z-index: 2147483647; pointer-events: none;
    font: 16px/1.4 system-ui, sans-serif; color: #fff; }
  .toast { position: absolute; left: 50%; transform: translateX(-50%); max-width: 80%; padding: 10px 18px;
    border-radius: 20px; background: #333e; text-align: center; white-space: pre-line; pointer-events: auto; z-index: 1; }
  .veil { position: absolute; inset: 0; display: grid; place-content: center; gap: 16px; padding: 24px;
    background: #000b; pointer-events: auto; }
  .dialog { max-width: 320px; padding: 20px; border-radius: 16px; background: #24292f; }
  .dialog p { margin: 0 0 16px; }
  .dialog img { max-width: 100%; margin-bottom: 16px; border-radius: 8px; }
  button { display: block; width: 100%; min-height: 44px; margin-top: 8px; border: 0; border-radius: 10px;
    background: #3b434c; color: #fff; font: inherit; cursor: pointer; }
  button:focus-visible { outline: 2px solid #9ecbff; }
  .notices { position: absolute; inset: 12px 12px auto; z-index: 1; pointer-events: auto; }
  .notices button { display: grid; padding: 10px 16px; text-align: left; }
`;

let layer: ShadowRoot | undefined;

/** What the phone's system shows lies above the app and apart from it. */
export function show(element: HTMLElement): () => void {
  if (!layer) {
    const host = document.createElement('phone-system');
    layer = host.attachShadow({ mode: 'open' });
    const style = document.createElement('style');
    style.textContent = STYLE;
    layer.append(style);
    document.documentElement.append(host);
  }
  // The host has `pointer-events: none`, which is inherited, so clicks fall through to the app
  // except where a class sets `auto`, as `.veil` does.
  layer.append(element);
  return () => element.remove();
}
