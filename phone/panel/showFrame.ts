import type { PhoneKind } from 'phone/bridge/platform';
import { make, Panel } from 'phone/panel/Panel';
import { panelStyle } from 'phone/panel/panelStyle';

const PHONE_WIDTH_PX = 700;

/** A page in a window as narrow as a phone is the phone itself; so is one inside the frame. */
export function needsFrame(): boolean {
  return window.parent === window && window.innerWidth > PHONE_WIDTH_PX;
}

/**
 * Makes this page a desk on which the phone lies, with the panel beside it. The app runs in a frame of a phone's size,
 * so that it measures, scrolls and restarts as on a phone, and the panel cannot disturb it.
 */
export function showFrame(kind: PhoneKind): void {
  // What follows in this page is text from here on: the app is not started a second time.
  document.write('<body><plaintext hidden>');
  const frame = make('iframe', { title: 'Phone', src: location.href, allow: 'autoplay; geolocation' });
  const screen = () => frame.contentWindow;
  const panel = new Panel(
    kind === 'android',
    () => screen()?.phone,
    () => screen()?.location.replace(location.href),
  );
  document.addEventListener('DOMContentLoaded', () => {
    const place = make('main', { className: 'place' });
    place.append(frame);
    document.head.append(make('style', { textContent: panelStyle }));
    document.body.replaceChildren(place, panel.element);
  });
  // Whoever types `phone` in the console of this page means the one that lies on it.
  Object.defineProperty(window, 'phone', { get: () => screen()?.phone });
}
