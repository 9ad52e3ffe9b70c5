/*
 * Downloads a zipped package over the given network, reads the version from the `package.json`
 * inside and remembers only that version, not the content. Installing needs such a version and
 * leaves the app with a question to the user. Two plugin shapes, current and older, share the same
 * download, install and stop, and differ in their arguments and in how they tell of progress.
 * Which of them the app finds, if any, is decided when the memory loads, and on Android only.
 */
import { strFromU8, unzipSync } from 'fflate';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { leaveApp } from 'phone/screen/front';

type Generation = 'current' | 'older' | 'none';

interface Network {
  fetch(url: string, init: RequestInit): Promise<Response>;
}

interface Observer {
  onDownloadProgress?: Callback<{ progress: number; bytes: number; bytesWritten: number }>;
}

interface OlderObserver {
  downloadProgress?(percent: number, total: number, written: number): void;
}

type OnProgress = (written: number, total: number) => void;

/** Renews the app's installation package. A package from a store comes without; `updater` counts from the next start. */
export function packageUpdater(network: Network) {
  const state = memory.record<{ updater: Generation; downloaded: string }>('packages', {
    updater: 'current',
    downloaded: '',
  });
  /** Versions that were handed to the installer. */
  const installed: string[] = [];
  // Stays set after a download has ended; aborting it then has no effect, so `stop` may come at
  // any time.
  let running: AbortController | undefined;

  async function download(url: string, onProgress: OnProgress): Promise<void> {
    running = new AbortController();
    const response = await network.fetch(url, { signal: running.signal });
    if (!response.ok || !response.body) throw { message: `Status ${response.status}` };
    const total = Number(response.headers.get('Content-Length'));
    const parts: BlobPart[] = [];
    let written = 0;
    // Read piece by piece so that progress can be told on the way: of 1000 bytes in pieces of 400
    // and 600, the calls are (400, 1000) and (1000, 1000).
    for (const reader = response.body.getReader(); ;) {
      const { done, value } = await reader.read();
      if (done) break;
      parts.push(value);
      onProgress((written += value.length), total);
    }
    // `unzipSync` wants the whole archive in one array, so the pieces are joined first.
    const content = unzipSync(new Uint8Array(await new Blob(parts).arrayBuffer()));
    const { version } = JSON.parse(strFromU8(content['package.json'])) as { version: string };
    // Set as the last step: a download that was stopped, or an archive that can't be read, leaves
    // the earlier version ready to install.
    state.downloaded = version;
  }

  function install(): void {
    if (!state.downloaded) throw { message: 'No package' };
    installed.push(state.downloaded);
    leaveApp('Install this update?', `Quillmaren ${state.downloaded}`);
  }

  const stop = () => running?.abort();

  function current(name: string) {
    return {
      // Here `bytes` is the total. 250 of 1000 bytes are told as progress 25, bytes 1000,
      // bytesWritten 250.
      download: (url: string, observer: Observer | null, ok: Callback<void>, err: Callback) =>
        answer(`${name}.download`, ok, err, () =>
          download(url, (bytesWritten, bytes) =>
            tell(observer?.onDownloadProgress, { progress: (bytesWritten / bytes) * 100, bytes, bytesWritten }),
          ),
        ),
      getDownloadedUpdate: (ok: Callback, err: Callback) =>
        answer(`${name}.getDownloadedUpdate`, ok, err, () => {
          if (!state.downloaded) throw { message: 'No package' };
          return { app: { version: { name: state.downloaded } } };
        }),
      install: (ok: Callback<void>, err: Callback) => answer(`${name}.install`, ok, err, install),
      stop: (ok: Callback<void>, err: Callback) => answer(`${name}.stop`, ok, err, stop),
    };
  }

  // Keeps the observer and the folder between calls. `check` must come before `download`, which
  // takes its address from the folder that `check` was given.
  function older(name: string) {
    let observer: OlderObserver = {};
    let folder = '';
    return {
      setObserver: (given: OlderObserver) => void (observer = given),
      check: (url: string, ok: Callback, err: Callback) =>
        answer(`${name}.check`, ok, err, async () => {
          folder = url;
          const { version } = (await (await network.fetch(`${url}/version.json`, {})).json()) as { version: string };
          // Ready means that this very version has been downloaded, so the app can install without
          // a new download.
          return { version, ready: state.downloaded === version };
        }),
      download: (ok: Callback<void>, err: Callback) =>
        answer(`${name}.download`, ok, err, () =>
          download(`${folder}/package.zip`, (written, total) =>
            tell(() => observer.downloadProgress?.((written / total) * 100, total, written), undefined),
          ),
        ),
      install: (ok: Callback<void>, err: Callback) => answer(`${name}.install`, ok, err, install),
      stop: (ok: Callback<void>, err: Callback) => answer(`${name}.stop`, ok, err, stop),
    };
  }

  // The choice depends on the remembered `updater`, so it waits for the memory. With 'none' the
  // app finds no updater at all.
  memory.onLoad(() => {
    if (!isAndroid) return;
    if (state.updater === 'current') place('plugins.apkUpdater', current('plugins.apkUpdater'));
    if (state.updater === 'older') place('plugins.apkUpdaterLegacy', older('plugins.apkUpdaterLegacy'));
  });

  return {
    installed,
    get updater() {
      return state.updater;
    },
    set updater(generation: Generation) {
      state.updater = generation;
    },
  };
}
