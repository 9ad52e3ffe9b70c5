import { answer, type Callback } from 'phone/bridge/calls';
import { fireWhenHeard } from 'phone/bridge/events';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { addressOf, pathOf } from 'phone/files/addresses';
import { scratchFolder } from 'phone/files/folders';
import { store } from 'phone/files/store';
import { ask } from 'phone/screen/ask';
import { drawPicture } from 'phone/screen/drawPicture';
import { coverApp } from 'phone/screen/front';
import type { Start } from 'phone/screen/homeScreen';

interface Options {
  quality?: number;
  sourceType?: number;
  targetWidth?: number;
  targetHeight?: number;
}

const LIBRARY = 0;
const CANCELLED = 'No Image Selected';
const WIDTH_PX = 1600;
const HEIGHT_PX = 1200;

/** The camera and the photo library. Both show a drawn picture that can be taken or declined. */
export function camera({ picture }: Start) {
  const running = memory.record<{ options: Options | null }>('camera', { options: null });
  const control = {
    /** What the user does without being asked, for tests that are about something else. */
    automaticAnswer: undefined as 'take' | 'cancel' | undefined,
    /** All requests of the app. */
    requests: [] as Options[],
    /** On Android the camera is in front of the app, and stays there when that ends. */
    get isOpen() {
      return !!running.options;
    },
    takePicture,
  };

  place('navigator.camera.getPicture', (ok: Callback<string>, err: Callback, options: Options = {}) =>
    answer('navigator.camera.getPicture', ok, err, async () => {
      control.requests.push(options);
      const uncover = isAndroid ? coverApp() : undefined;
      if (isAndroid) running.options = options;
      try {
        const choice = control.automaticAnswer ?? (await askUser(options));
        if (choice === 'cancel') throw CANCELLED;
        return await takePicture(options);
      } finally {
        running.options = null;
        uncover?.();
      }
    }),
  );
  memory.onLoad(async () => {
    const { options } = running;
    running.options = null;
    if (!options || !picture) return;
    // The camera was done with it before it closed.
    const path = picture === 'taken' ? await takePicture(options) : undefined;
    document.addEventListener('deviceready', () => deliver(path));
  });
  return control;
}

/** The result of a camera that was open when the app ended. */
function deliver(path: string | undefined): void {
  const outcome = path ? { pluginStatus: 'OK', result: path } : { pluginStatus: 'Error', result: CANCELLED };
  fireWhenHeard('resume', { pendingResult: { pluginServiceName: 'Camera', ...outcome } });
}

async function askUser(options: Options): Promise<'take' | 'cancel'> {
  const picture = URL.createObjectURL(drawPicture(320, 240, 80));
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
  const picture = drawPicture(Math.round(WIDTH_PX * scale), Math.round(HEIGHT_PX * scale), quality);
  const path = `${pathOf(scratchFolder)}/${Date.now()}.jpg`;
  await store.createFile(path);
  await store.write(path, picture);
  return addressOf(path, false);
}
