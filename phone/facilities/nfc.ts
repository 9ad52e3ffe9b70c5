/*
 * Offers the app an NFC plugin and gives the caller a `scan` that holds a tag to the phone. On
 * Android a tag is read while the NFC switch is on and the app is in front; elsewhere only while
 * the sheet from `beginSession` is open. A callback from `readerMode` takes the tag before any
 * listener does. Whether the phone has a reader is kept in a memory record, while on and off live
 * in the shared switches.
 */
import { clearTimer, setTimer } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { memory } from 'phone/bridge/phoneMemory';
import { isAppInFront, onFrontChange } from 'phone/screen/front';
import { show } from 'phone/screen/show';
import { switches } from 'phone/screen/switches';

interface Tag {
  id: number[];
  /** A blank tag has none. */
  ndefMessage?: { tnf: number; type: number[]; id: number[]; payload: number[] }[];
}

const MEDIA_TYPE = 2;
/** An iPhone looks for tags no longer. */
const SHEET_MS = 60_000;

/** The NFC reader. Android reads all the time, an iPhone only while its reading sheet is open. */
export function nfc() {
  const state = memory.record('nfc', { isPresent: true });
  const listeners: Callback<{ tag: Tag }>[] = [];
  let reader: Callback<Tag>;
  // Set only while the sheet is open, so it also serves `scan` as the sign that an iPhone is
  // reading.
  let closeSheet: (() => void) | undefined;

  function openSheet(): void {
    // A second session while the sheet is open succeeds, but keeps the same sheet and its running
    // time limit.
    if (closeSheet) return;
    const close = showSheet(() => closeSheet?.());
    const timer = setTimer(() => closeSheet?.(), SHEET_MS);
    // Cancel, the time limit and leaving the app all end here, and unsetting itself first makes
    // later calls do nothing. The timer has to go too: after a cancel and a new sheet at 50 s, the
    // old timer would close the new sheet at 60 s, after only 10 s.
    closeSheet = () => {
      closeSheet = undefined;
      clearTimer(timer);
      close();
    };
  }
  onFrontChange(() => {
    if (!isAppInFront()) closeSheet?.();
  });

  // The missing reader is checked first, so it gives NO_NFC whatever the switch says. The switch
  // counts on Android only.
  function refuseWhenOff(): void {
    if (!state.isPresent) throw 'NO_NFC';
    if (isAndroid && !switches.isOn('nfc')) throw 'NFC_DISABLED';
  }
  const listenOn = (member: string, callback: Callback<{ tag: Tag }>, ok: Callback<void>, err: Callback) =>
    answer(`NfcPlugin.${member}`, ok, err, () => {
      refuseWhenOff();
      listeners.push(callback);
    });

  place('NfcPlugin', {
    FLAG_READER_NFC_A: 1,
    FLAG_READER_NO_PLATFORM_SOUNDS: 256,
    bytesToString: (bytes: number[]) => new TextDecoder().decode(new Uint8Array(bytes)),
    enabled: (ok: Callback<void>, err: Callback) => answer('NfcPlugin.enabled', ok, err, refuseWhenOff),
    addNdefListener: (callback: Callback<{ tag: Tag }>, ok: Callback<void>, err: Callback) =>
      listenOn('addNdefListener', callback, ok, err),
    ...(isAndroid
      ? {
          readerMode: (_flags: number, callback: Callback<Tag>, err: Callback) =>
            answer('NfcPlugin.readerMode', null, err, () => {
              refuseWhenOff();
              reader = callback;
            }),
          // An empty type throws straight at the caller and not through `err`, as the check stands
          // outside `answer`. The callback joins the same list as the NDEF listeners.
          addMimeTypeListener: (type: string, callback: Callback<{ tag: Tag }>, ok: Callback<void>, err: Callback) => {
            if (!type) throw new Error('A type is needed');
            listenOn('addMimeTypeListener', callback, ok, err);
          },
        }
      : {
          beginSession: (ok: Callback<void>, err: Callback) =>
            answer('NfcPlugin.beginSession', ok, err, () => {
              refuseWhenOff();
              openSheet();
            }),
        }),
  });

  return {
    get isPresent() {
      return state.isPresent;
    },
    set isPresent(value: boolean) {
      state.isPresent = value;
    },
    get enabled() {
      return switches.isOn('nfc');
    },
    set enabled(value: boolean) {
      switches.set('nfc', value);
    },
    /** Holds a tag to the phone, a blank one when it has no id. Tells whether the phone gave it to the app. */
    scan(id?: string): boolean {
      const isReading = isAndroid ? switches.isOn('nfc') && isAppInFront() : !!closeSheet;
      if (!state.isPresent || !isReading) return false;
      const tag = tagWith(id);
      // With a reader set, the listeners hear nothing, even of a tag with a message. A blank tag
      // reaches a reader only.
      if (reader) tell(reader, tag);
      // These ask for a message.
      else if (id) for (const listener of listeners) tell(listener, { tag });
      return !!reader || (!!id && listeners.length > 0);
    },
  };
}

/**
 * The given id becomes the text of the message, not the id of the chip, which is the same for each
 * tag: `tagWith('ab')` has the payload [97, 98].
 */
function tagWith(id?: string): Tag {
  const chip = { id: [4, 162, 179, 196] };
  if (!id) return chip;
  const payload = [...new TextEncoder().encode(id)];
  const type = [...new TextEncoder().encode('text/plain')];
  return { ...chip, ndefMessage: [{ tnf: MEDIA_TYPE, type, id: [], payload }] };
}

function showSheet(onCancel: () => void): () => void {
  const sheet = document.createElement('div');
  sheet.className = 'toast';
  sheet.style.bottom = '24px';
  const cancel = Object.assign(document.createElement('button'), { textContent: 'Cancel' });
  sheet.append('Ready to scan', cancel);
  cancel.onclick = onCancel;
  return show(sheet);
}
