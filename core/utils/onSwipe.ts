/**
 * Turns touches on an element into swipe directions. The start of a touch leaves its point and
 * time in a variable that the listeners of one onSwipe call share; its end compares them, and
 * directionOf names the direction or nothing.
 */
export type SwipeDirection = 'left' | 'right' | 'up' | 'down';

type Point = Pick<Touch, 'clientX' | 'clientY'>;

const LEAST_DISTANCE_PX = 80;
const LONGEST_MS = 600;

/** Tells of each quick stroke with one finger. Gives the function that ends it. */
export function onSwipe(element: HTMLElement, callback: (direction: SwipeDirection) => void): () => void {
  let start: { point: Point; time: number } | undefined;
  const onStart = ({ touches, timeStamp }: TouchEvent) => {
    // A second finger clears the start, so a pinch is not taken for a swipe.
    start = touches.length === 1 ? { point: touches[0], time: timeStamp } : undefined;
  };
  const onEnd = ({ changedTouches, timeStamp }: TouchEvent) => {
    const direction = start && timeStamp - start.time < LONGEST_MS && directionOf(start.point, changedTouches[0]);
    if (direction) callback(direction);
  };
  element.addEventListener('touchstart', onStart, { passive: true });
  element.addEventListener('touchend', onEnd, { passive: true });
  return () => {
    element.removeEventListener('touchstart', onStart);
    element.removeEventListener('touchend', onEnd);
  };
}

/** Nothing for a stroke that is too short, or leans too much. */
function directionOf(from: Point, to: Point): SwipeDirection | undefined {
  const [x, y] = [to.clientX - from.clientX, to.clientY - from.clientY];
  const [across, along] = [Math.abs(x), Math.abs(y)];
  // 100 px left and 40 down is "left", as 100 > 80. With 50 down it is nothing: 100 is not more
  // than 100.
  if (across >= LEAST_DISTANCE_PX && across > 2 * along) return x < 0 ? 'left' : 'right';
  if (along >= LEAST_DISTANCE_PX && along > 2 * across) return y < 0 ? 'up' : 'down';
  return undefined;
}
