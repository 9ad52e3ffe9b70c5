/*
 * Draws short notes over the page and records them. The placed function adds the options to the
 * returned list before drawing, so the list keeps the order of the calls. It then shows the
 * element and answers with a show event. The same ok callback is told once more when the note
 * ends, by a touch or by its timer.
 */
import { setTimer } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { show } from 'phone/screen/show';

interface Toast {
  message: string;
  duration?: 'short' | 'long' | number;
  position?: 'top' | 'center' | 'bottom';
  addPixelsY?: number;
  styling?: { backgroundColor?: string; textColor?: string; opacity?: number; cornerRadius?: number };
}

interface ToastEvent {
  event: 'show' | 'touch' | 'hide';
  message: string;
}

const SHORT_MS = 2000;
const LONG_MS = 3500;

/** Short notes above the app. Gives the list of all that were shown. */
export function toasts(): Toast[] {
  const shown: Toast[] = [];
  place('plugins.toast.showWithOptions', (options: Toast, ok: Callback<ToastEvent>, err: Callback) =>
    answer('plugins.toast.showWithOptions', ok, err, () => {
      const { message, duration } = options;
      shown.push(options);
      const element = draw(options);
      const end = show(element);
      // A number is taken as milliseconds; a missing duration lasts as long as 'long', 3500.
      const ms = typeof duration === 'number' ? duration : duration === 'short' ? SHORT_MS : LONG_MS;
      const hide = (event: ToastEvent['event']) => {
        // The timer is not cancelled by a touch and still fires later. With the element gone from
        // the page, that second call stops here and the app hears of one end only.
        if (!element.isConnected) return;
        end();
        tell(ok, { event, message });
      };
      element.onclick = () => hide('touch');
      setTimer(() => hide('hide'), ms);
      return { event: 'show' as const, message };
    }),
  );
  return shown;
}

function draw({ message, position = 'bottom', addPixelsY = 0, styling }: Toast): HTMLElement {
  const element = document.createElement('div');
  element.className = 'toast';
  element.setAttribute('role', 'status');
  element.textContent = message;
  // A positive addPixelsY moves the note down in each position: 10 gives a top of 50px, but a
  // distance of 30px from the bottom.
  if (position === 'top') element.style.top = `${40 + addPixelsY}px`;
  else if (position === 'center') element.style.top = `calc(45% + ${addPixelsY}px)`;
  else element.style.bottom = `${40 - addPixelsY}px`;
  if (styling?.backgroundColor) element.style.backgroundColor = styling.backgroundColor;
  if (styling?.textColor) element.style.color = styling.textColor;
  if (styling?.opacity) element.style.opacity = String(styling.opacity);
  return element;
}
