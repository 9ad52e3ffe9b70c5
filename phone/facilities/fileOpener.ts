import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { entryAt } from 'phone/facilities/files';
import { leaveApp } from 'phone/screen/front';

interface OpenedFile {
  path: string;
  mimeType: string;
}

interface Callbacks {
  success?: Callback<void>;
  error?: Callback;
}

const VIEWERS = /^(image|video|audio|text)\/|pdf|zip|msword|ms-excel|ms-powerpoint|officedocument|opendocument/;

/** Shows files in other apps. Gives the list of those that were shown. */
export function fileOpener(): OpenedFile[] {
  const opened: OpenedFile[] = [];
  place('cordova.plugins.fileOpener2.open', (path: string, mimeType: string, { success, error }: Callbacks = {}) =>
    answer('cordova.plugins.fileOpener2.open', success, error, async () => {
      await entryAt(path).catch(() => Promise.reject({ status: 9, message: 'File not found' }));
      if (!VIEWERS.test(mimeType)) throw { status: 9, message: `Activity not found: no viewer for ${mimeType}` };
      opened.push({ path, mimeType });
      leaveApp('A file in its viewer', decodeURIComponent(path.slice(path.lastIndexOf('/') + 1)));
    }),
  );
  return opened;
}
