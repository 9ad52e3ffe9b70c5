/*
 * Puts the simulated phone together. `startPhone` installs the `cordova` object, connects the
 * facilities and sets `window.phone` without waiting for anything. What takes time runs in
 * `switchOn`, whose promise becomes `phone.ready`.
 */
import { fail, ignore, mend } from 'phone/bridge/calls';
import { fireOnDocument, fireOnWindow, fireReady, keepReadyEvent } from 'phone/bridge/events';
import { holdPage } from 'phone/bridge/page';
import { withholdFarewells } from 'phone/bridge/killPage';
import { exec } from 'phone/bridge/exec';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import type { PhoneKind } from 'phone/bridge/platform';
import { connectFacilities } from 'phone/facilities';
import { back } from 'phone/facilities/app';
import { createStandardFolders } from 'phone/facilities/files';
import { eraseDatabases } from 'phone/facilities/sqlite';
import { startFileServer } from 'phone/files/startFileServer';
import { store } from 'phone/files/store';
import type { Phone } from 'phone/Phone';
import { ask } from 'phone/screen/ask';
import { useMouseAsFinger } from 'phone/screen/mouseAsFinger';

/** Puts the bridge and all facilities on the page, and tells the app when they can be used. */
export function startPhone(kind: PhoneKind): Phone {
  keepReadyEvent();
  withholdFarewells();
  place('cordova', { platformId: kind, exec, fireDocumentEvent: fireOnDocument, fireWindowEvent: fireOnWindow });
  const facilities = connectFacilities();
  holdPage();
  useMouseAsFinger();
  // `Object.assign` writes into `facilities` itself, so the phone and the facilities are one
  // object.
  const phone: Phone = Object.assign(facilities, {
    kind,
    back,
    fail,
    ignore,
    mend,
    erase,
    ready: switchOn(facilities),
  });
  window.phone = phone;
  return phone;
}

async function switchOn({ network }: ReturnType<typeof connectFacilities>): Promise<void> {
  if (!isSecureContext) {
    ask({
      title: 'This phone cannot start',
      text: 'Browsers keep its files only for localhost and https.',
      choices: {},
    });
  }
  // `switchOn` runs up to its first `await` within `startPhone`, so this listener is in place at
  // once. The phone has to start before `DOMContentLoaded` fires, or the promise stays pending and
  // the app is never told.
  const pageIsThere = new Promise((resolve) => document.addEventListener('DOMContentLoaded', resolve, { once: true }));
  // If one of these fails, `ready` rejects and the ready event isn't fired.
  await Promise.all([memory.load(), createStandardFolders(), startFileServer(), pageIsThere]);
  network.apply();
  fireReady();
}

/**
 * Goes step by step: when one step fails, the later ones don't run and their data stays.
 */
async function erase(): Promise<void> {
  await eraseDatabases();
  await store.clear();
  await memory.clear();
}
