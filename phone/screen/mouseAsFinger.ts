import { listen } from 'phone/bridge/browser';

const TOUCH_OF: Record<string, string> = { mousedown: 'touchstart', mousemove: 'touchmove', mouseup: 'touchend' };

/** A phone is touched. On a computer without a touch screen the pressed mouse is the finger. */
export function useMouseAsFinger(): void {
  if (navigator.maxTouchPoints > 0) return;
  let target: EventTarget | undefined;
  const touch = (event: MouseEvent) => {
    // A finger belongs to what it has touched first.
    if (event.type === 'mousedown') target = event.button === 0 ? event.composedPath()[0] : undefined;
    if (!target) return;
    const { clientX, clientY, pageX, pageY, screenX, screenY } = event;
    const finger = new Touch({ identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY });
    const touches = event.type === 'mouseup' ? [] : [finger];
    const options = { touches, targetTouches: touches, changedTouches: [finger] };
    const spread = { bubbles: true, composed: true, cancelable: true };
    target.dispatchEvent(new TouchEvent(TOUCH_OF[event.type], { ...options, ...spread }));
    if (event.type === 'mouseup') target = undefined;
  };
  for (const type of Object.keys(TOUCH_OF)) listen(window, type, touch, true);
}
