import { app } from 'phone/facilities/app';
import { backgroundMode } from 'phone/facilities/backgroundMode';
import { battery } from 'phone/facilities/battery';
import { device } from 'phone/facilities/device';
import { files } from 'phone/facilities/files';
import { keepAwake } from 'phone/facilities/keepAwake';
import { keyboard } from 'phone/facilities/keyboard';
import { media } from 'phone/facilities/media';
import { nativeTimer } from 'phone/facilities/nativeTimer';
import { network } from 'phone/facilities/network';
import { secureStorage } from 'phone/facilities/secureStorage';
import { speech } from 'phone/facilities/speech';
import { sqlite } from 'phone/facilities/sqlite';
import { statusBar } from 'phone/facilities/statusBar';
import { storage } from 'phone/facilities/storage';
import { toasts } from 'phone/facilities/toasts';
import { transfer } from 'phone/facilities/transfer';
import { vibration } from 'phone/facilities/vibration';
import { volume } from 'phone/facilities/volume';

/**
 * Everything the phone can do. Each facility puts its object where the app looks for it, and gives what tests and the
 * panel need to play with it: that part appears under its name on the global `phone`.
 */
export function connectFacilities() {
  files();
  nativeTimer();
  sqlite();
  transfer();
  return {
    app: app(),
    backgroundMode: backgroundMode(),
    battery: battery(),
    device: device(),
    keepAwake: keepAwake(),
    keyboard: keyboard(),
    network: network(),
    secureStorage: secureStorage(),
    sounds: media(),
    spoken: speech(),
    statusBar: statusBar(),
    storage: storage(),
    toasts: toasts(),
    vibrations: vibration(),
    volume: volume(),
  };
}
