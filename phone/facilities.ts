/*
 * Builds the phone by calling its facilities in turn and handing later ones what earlier ones
 * returned. The battery and the network come early because diagnostics, background location, the
 * package updater and push take them as arguments. Notifications and camera come before app, which
 * needs both to show what outlives the app. The returned object gathers the parts that can be
 * played with, and some of them, such as the battery, are the very objects that other facilities
 * hold, so a change made there reaches those too.
 */
import { app } from 'phone/facilities/app';
import { backgroundLocation } from 'phone/facilities/backgroundLocation';
import { backgroundMode } from 'phone/facilities/backgroundMode';
import { battery } from 'phone/facilities/battery';
import { bluetooth } from 'phone/facilities/bluetooth';
import { calls } from 'phone/facilities/calls';
import { camera } from 'phone/facilities/camera';
import { device } from 'phone/facilities/device';
import { diagnostic } from 'phone/facilities/diagnostic';
import { fileOpener } from 'phone/facilities/fileOpener';
import { files } from 'phone/facilities/files';
import { gps } from 'phone/facilities/gps';
import { inAppBrowser } from 'phone/facilities/inAppBrowser';
import { keepAwake } from 'phone/facilities/keepAwake';
import { keyboard } from 'phone/facilities/keyboard';
import { keys } from 'phone/facilities/keys';
import { maps } from 'phone/facilities/maps';
import { media } from 'phone/facilities/media';
import { nativeTimer } from 'phone/facilities/nativeTimer';
import { network } from 'phone/facilities/network';
import { nfc } from 'phone/facilities/nfc';
import { notifications } from 'phone/facilities/notifications';
import { overlay } from 'phone/facilities/overlay';
import { packageUpdater } from 'phone/facilities/packageUpdater';
import { playServices } from 'phone/facilities/playServices';
import { push } from 'phone/facilities/push';
import { screen } from 'phone/facilities/screen';
import { secureStorage } from 'phone/facilities/secureStorage';
import { serialPort } from 'phone/facilities/serialPort';
import { speech } from 'phone/facilities/speech';
import { sqlite } from 'phone/facilities/sqlite';
import { statusBar } from 'phone/facilities/statusBar';
import { storage } from 'phone/facilities/storage';
import { toasts } from 'phone/facilities/toasts';
import { transfer } from 'phone/facilities/transfer';
import { vibration } from 'phone/facilities/vibration';
import { volume } from 'phone/facilities/volume';
import { Receiver } from 'phone/location/Receiver';
import { permissions } from 'phone/permissions/phonePermissions';
import { takeStart } from 'phone/screen/homeScreen';

/**
 * Everything the phone can do. Each facility puts its object where the app looks for it, and gives what tests and the
 * panel need to play with it: that part appears under its name on the global `phone`.
 */
export function connectFacilities() {
  // These run for their effect alone: what they return is dropped, so none of them has a part in
  // the object below.
  files();
  nativeTimer();
  overlay();
  sqlite();
  transfer();
  const charge = battery();
  const connection = network();
  // Taken once and given to both, because the home screen can start the app with a notice or with
  // a picture.
  const start = takeStart();
  const notices = notifications(start);
  const photos = camera(start);
  // One receiver for gps and backgroundLocation: with one each, the listener of the second would
  // not hear the fixes of the first.
  const receiver = new Receiver();
  // The spread parts stand first, so a member named below wins over one of the same name in them.
  return {
    ...calls(),
    ...diagnostic(charge),
    app: app(notices.all, photos),
    backgroundLocation: backgroundLocation(receiver, connection, charge),
    backgroundMode: backgroundMode(),
    battery: charge,
    bluetooth: bluetooth(),
    camera: photos,
    device: device(),
    gps: gps(receiver),
    keepAwake: keepAwake(),
    keyboard: keyboard(),
    keys: keys(),
    maps: maps(),
    network: connection,
    nfc: nfc(),
    notifications: notices.all,
    // Without a title, undefined is passed on and tap chooses what to do.
    tapNotification: (title?: string) => notices.tap(title),
    openedFiles: fileOpener(),
    openedPages: inAppBrowser(),
    packages: packageUpdater(connection),
    permissions,
    playServices: playServices(),
    push: push(() => notices.clear(), connection),
    screen: screen(),
    secureStorage: secureStorage(),
    serialPort: serialPort(),
    sounds: media(),
    spoken: speech(),
    statusBar: statusBar(),
    storage: storage(),
    toasts: toasts(),
    vibrations: vibration(),
    volume: volume(),
  };
}
