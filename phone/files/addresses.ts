import { FileError, FileErrorCode } from 'phone/files/FileError';
import { tidyPath } from 'phone/files/FileStore';
import { packageFolder } from 'phone/files/folders';

const FILE = 'file://';

/** Prefix under which the web view serves the phone's files to pages. */
export const SERVED_FILES = '/_app_file_';

/** The path of an address: `file:///…`, the web view's own address of a file, or one relative to the app's page. */
export function pathOf(address: string): string {
  const url = new URL(address, document.baseURI);
  const path = decodePath(address.startsWith(FILE) ? address.slice(FILE.length) : url.pathname);
  if (url.protocol === 'file:') return tidyPath(path);
  if (url.origin !== location.origin) throw new FileError(FileErrorCode.ENCODING);
  if (path.startsWith(`${SERVED_FILES}/`)) return tidyPath(path.slice(SERVED_FILES.length));
  const page = decodePath(new URL('.', document.baseURI).pathname);
  return tidyPath(`${packageFolder.slice(FILE.length)}${path.slice(page.length)}`);
}

export function addressOf(path: string, isDirectory: boolean): string {
  const encoded = path.split('/').map(encodeURIComponent).join('/');
  return `${FILE}${encoded}${isDirectory && path !== '/' ? '/' : ''}`;
}

/** Where the page finds a file of the app's package; nothing for files of the phone. */
export function pageAddressOf(path: string): string | undefined {
  const root = packageFolder.slice(FILE.length);
  return `${path}/`.startsWith(root) ? new URL(path.slice(root.length) || '.', document.baseURI).href : undefined;
}

/** The address by which the page can show a file, however the app names it. */
export function webAddressOf(address: string): string {
  if (!address.startsWith(FILE)) return address;
  const path = pathOf(address);
  return pageAddressOf(path) ?? location.origin + SERVED_FILES + address.slice(FILE.length);
}

/** Names with a stray "%" are taken as they are. */
function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
