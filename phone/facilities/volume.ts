import { answer, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';

/** The volume, in percent here and for whoever sets it; who reads it gets a fraction as text. */
export function volume() {
  const state = memory.record('volume', { percent: 40 });
  if (isAndroid) {
    place('cordova.plugins.VolumeControl', {
      getVolume: (ok: Callback<string>, err: Callback) =>
        answer('cordova.plugins.VolumeControl.getVolume', ok, err, () => String(state.percent / 100)),
      setVolume: (percent: number, ok: Callback<void>, err: Callback) =>
        answer('cordova.plugins.VolumeControl.setVolume', ok, err, () => {
          // A one counts as the fraction it is when reading.
          state.percent = percent === 1 ? 100 : Math.min(100, Math.max(0, percent));
        }),
    });
  }
  return {
    get percent() {
      return state.percent;
    },
    set percent(value: number) {
      state.percent = value;
    },
  };
}
