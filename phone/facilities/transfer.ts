import { place } from 'phone/bridge/place';
import { FileTransfer } from 'phone/files/FileTransfer';

/** Uploads and downloads of whole files. */
export function transfer() {
  place('FileTransfer', FileTransfer);
}
