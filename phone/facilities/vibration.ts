import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isIOS } from 'phone/bridge/platform';

/** Milliseconds, a pattern of on and off, 0 for the end, or the style of a tap. */
type Vibration = number | number[] | string;

/** Gives the list of all vibrations and taps. */
export function vibration(): Vibration[] {
  const felt: Vibration[] = [];
  place('navigator.vibrate', (pattern: number | number[]) => {
    felt.push(pattern);
    return true;
  });
  if (isIOS) {
    place('TapticEngine.impact', ({ style = 'medium' }: { style?: string }, ok: Callback<void>, err: Callback) =>
      answer('TapticEngine.impact', ok, err, () => {
        felt.push(style);
      }),
    );
  }
  return felt;
}
