import { ask } from 'phone/screen/ask';
import { coverApp } from 'phone/screen/front';

let light: (() => void) | undefined;
const listeners: ((isOn: boolean) => void)[] = [];

/** The display. In the dark the app is paused; the light shows whatever was in front before. */
export const display = {
  get isOn(): boolean {
    return !light;
  },
  turn(toOn: boolean): void {
    if (toOn === display.isOn) return;
    if (light) light();
    else {
      const { answer, close } = ask({ title: 'The screen is off', choices: { 'Switch it on': true } });
      const uncover = coverApp();
      light = () => {
        light = undefined;
        close();
        uncover();
      };
      void answer.then(() => display.turn(true));
    }
    for (const listener of listeners) listener(toOn);
  },
  onChange: (listener: (isOn: boolean) => void) => void listeners.push(listener),
};
