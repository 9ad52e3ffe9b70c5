/** One file of a set. */
export interface SetFile {
  /** Its path below the set's folder. */
  filename: string;
  /** SHA-1 of its bytes, in lower-case hexadecimal digits. */
  version: string;
}

/** Describes a set of the app's scripts and styles: in the package, on the update server, and as the next start loads it. */
export interface StartupManifest {
  /** A list, or a record whose keys are numbers. */
  files?: Record<string, SetFile>;
  load?: string[];
  version?: string;
  versionReadable?: string;
  /** The build writes a flag; older ones wrote numbers and texts. */
  isSigned?: unknown;
  root?: string;
  /** Of the folder, for sets that came as an update. */
  name?: string;
}

/** Where the start-up loader finds the set that came with the package. */
export const PACKAGE_ROOT = './';

const STORED = 'manifest';
/** Written by the start-up loader when it takes a set back. */
const FAILED = 'manifestFailed';
const NEXT_TRY_MS = 24 * 60 * 60 * 1000;

export function filesOf({ files }: StartupManifest): SetFile[] {
  return Object.values(files ?? {});
}

/** Of the set that the next start loads. */
export function storedManifest(): StartupManifest | undefined {
  return read<StartupManifest>(STORED);
}

export function storeManifest(manifest: StartupManifest): void {
  localStorage.setItem(STORED, JSON.stringify(manifest));
}

/** A set that did not start would otherwise be loaded and taken back for ever. */
export function hasFailedLately({ version }: StartupManifest): boolean {
  const failed = read<{ version?: string; time: number }>(FAILED);
  return !!failed && failed.version === version && Math.abs(Date.now() - failed.time) < NEXT_TRY_MS;
}

/** Throws unless every file lies inside the set's folder and the start loads nothing but files of the set. */
export function checkSet(manifest: StartupManifest): void {
  const names = filesOf(manifest).map(({ filename }) => filename);
  const outside = names.find((name) => !isInside(name));
  if (outside !== undefined) throw new Error(`Not a file of a set: ${outside}`);
  const loaded = (manifest.load ?? []).filter(Boolean).map((path) => path.replace(/^\//, ''));
  const unknown = loaded.find((path) => !names.includes(path));
  if (!loaded.length || unknown) throw new Error(`Nothing checked to load: ${unknown ?? 'the list is empty'}`);
}

/** Also tells "%2e%2e/", which the phone's files take for a way out. */
function isInside(path: string): boolean {
  const folder = 'file:///set/';
  return new URL(path, folder).href === folder + encodeURI(path);
}

/** A damaged record counts as absent, as at the start. */
function read<T extends object>(key: string): T | undefined {
  try {
    const record: unknown = JSON.parse(localStorage.getItem(key) ?? 'null');
    return typeof record === 'object' && record ? (record as T) : undefined;
  } catch {
    return undefined;
  }
}
