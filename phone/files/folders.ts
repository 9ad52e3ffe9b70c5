import { isIOS } from 'phone/bridge/platform';

const FILE = 'file://';
const CONTAINER = '/var/mobile/Containers/Data/Application/4B7C2E1A-93D0-4C57-A6E8-1F20D5B7C913/';
const INSTALLATION = '/private/var/containers/Bundle/Application/9E5A10C3-6D2F-4B88-8C41-7A3B90F2E6D4/Quillmaren.app/';
const ANDROID_DATA = '/data/user/0/com.ostrelsystems.quillmaren/';

interface Folders {
  applicationDirectory: string;
  applicationStorageDirectory: string;
  dataDirectory: string;
  cacheDirectory: string;
  /** Shared with other apps; an iPhone has none. */
  externalRootDirectory: string | null;
  [other: string]: string | null;
}

/** The phone's standard folders as addresses, each with "/" at its end. */
export const folders: Folders = isIOS
  ? {
      applicationDirectory: FILE + INSTALLATION,
      applicationStorageDirectory: FILE + CONTAINER,
      dataDirectory: `${FILE}${CONTAINER}Library/NoCloud/`,
      cacheDirectory: `${FILE}${CONTAINER}Library/Caches/`,
      tempDirectory: `${FILE}${CONTAINER}tmp/`,
      documentsDirectory: `${FILE}${CONTAINER}Documents/`,
      syncedDataDirectory: `${FILE}${CONTAINER}Library/Cloud/`,
      externalRootDirectory: null,
    }
  : {
      applicationDirectory: `${FILE}/android_asset/`,
      applicationStorageDirectory: FILE + ANDROID_DATA,
      dataDirectory: `${FILE}${ANDROID_DATA}files/`,
      cacheDirectory: `${FILE}${ANDROID_DATA}cache/`,
      externalRootDirectory: `${FILE}/storage/emulated/0/`,
      externalDataDirectory: `${FILE}/storage/emulated/0/Android/data/com.ostrelsystems.quillmaren/files/`,
    };

/** Where the camera leaves its pictures. The phone empties it when it needs room. */
export const scratchFolder = isIOS ? `${folders.applicationStorageDirectory}tmp/` : folders.cacheDirectory;

/** Where SQLite keeps the app's databases. */
export const databaseFolder = folders.applicationStorageDirectory + (isIOS ? 'Library/LocalDatabase' : 'databases');

/** The app's own page and its files, as they came with the installation. */
export const packageFolder = `${folders.applicationDirectory}www/`;
