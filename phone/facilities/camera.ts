import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { addressOf, pathOf } from 'phone/files/addresses';
import { folders } from 'phone/files/folders';
import { store } from 'phone/files/store';
import { ask } from 'phone/screen/ask';
import { drawPicture } from 'phone/screen/drawPicture';

interface Options {
  quality?: number;
  sourceType?: number;
  targetWidth?: number;
  targetHeight?: number;
}

const LIBRARY = 0;
const WIDTH_PX = 1600;
const HEIGHT_PX = 1200;

/** The camera and the photo library. Both show a drawn picture that can be taken or declined. */
export function camera() {
  const control = {
    /** What the user does without being asked, for tests that are about something else. */
    automaticAnswer: undefined as 'take' | 'cancel' | undefined,
    /** All requests of the app. */
    requests: [] as Options[],
    takePicture,
  };

  place('navigator.camera.getPicture', (ok: Callback<string>, err: Callback, options: Options = {}) =>
    answer('navigator.camera.getPicture', ok, err, async () => {
      control.requests.push(options);
      const choice = control.automaticAnswer ?? (await askUser(options));
      if (choice === 'cancel') throw 'No Image Selected';
      return takePicture(options);
    }),
  );
  return control;
}

async function askUser(options: Options): Promise<'take' | 'cancel'> {
  const picture = URL.createObjectURL(await drawPicture(320, 240, 80));
  const isLibrary = options.sourceType === LIBRARY;
  const { answer } = ask({
    title: isLibrary ? 'Photos' : 'Camera',
    picture,
    choices: { [isLibrary ? 'Choose this picture' : 'Take this picture']: 'take' as const, Cancel: 'cancel' as const },
  });
  return answer.finally(() => URL.revokeObjectURL(picture));
}

/** Gives the new picture's address; its name is the time, as cameras do it. */
async function takePicture({ quality = 50, targetWidth, targetHeight }: Options = {}): Promise<string> {
  const scale = Math.min(1, (targetWidth ?? WIDTH_PX) / WIDTH_PX, (targetHeight ?? HEIGHT_PX) / HEIGHT_PX);
  const picture = await drawPicture(Math.round(WIDTH_PX * scale), Math.round(HEIGHT_PX * scale), quality);
  const folder = isAndroid ? folders.cacheDirectory : `${folders.applicationStorageDirectory}tmp/`;
  const path = `${pathOf(folder)}/${Date.now()}.jpg`;
  await store.createFile(path);
  await store.write(path, picture);
  return addressOf(path, false);
}
