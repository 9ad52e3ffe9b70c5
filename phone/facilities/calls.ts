import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { permissions } from 'phone/permissions/phonePermissions';
import { leaveApp } from 'phone/screen/front';

type CallState = 'IDLE' | 'OFFHOOK' | 'RINGING';

interface PhoneCall {
  number: string;
  isIncoming: boolean;
  isRunning: boolean;
}

/** Phone calls: those the app starts and those that come in. */
export function calls() {
  const all: PhoneCall[] = [];
  let state: CallState = 'IDLE';
  let goBack: (() => void) | undefined;
  let watcher: Callback<{ state: CallState; number: string }>;

  function change(newState: CallState): void {
    state = newState;
    tell(watcher, { state, number: all.at(-1)?.number ?? '' });
  }

  function begin(number: string, isIncoming: boolean): void {
    all.push({ number, isIncoming, isRunning: true });
    if (isAndroid) goBack = leaveApp(`Call ${isIncoming ? 'from' : 'to'} ${number}`);
    change(isIncoming ? 'RINGING' : 'OFFHOOK');
  }

  place('plugins.CallNumber', {
    callNumber: (ok: Callback<void>, err: Callback, number: string) =>
      answer('plugins.CallNumber.callNumber', ok, err, async () => {
        if (isAndroid) await permissions.request('calls');
        if (isAndroid && !permissions.isGranted('calls')) throw new Error('NoCallPermission');
        begin(number, false);
      }),
  });
  if (isAndroid) {
    place('plugins.phoneCallState', {
      watchState: (callback: typeof watcher, err: Callback) =>
        answer('plugins.phoneCallState.watchState', callback, err, () => {
          watcher = callback;
          return { state, number: '' };
        }),
    });
  }

  const control = {
    get state() {
      return state;
    },
    ring: (number: string) => begin(number, true),
    answer(): void {
      if (state !== 'RINGING') throw new Error('The phone does not ring');
      change('OFFHOOK');
    },
    end(): void {
      const call = all.at(-1);
      if (call) call.isRunning = false;
      if (state !== 'IDLE') change('IDLE');
      goBack?.();
    },
  };
  return { calls: all, call: control };
}
