/*
 * Creates the one FileStore that importers of this module share.
 */
import { FileStore } from 'phone/files/FileStore';

export const store = new FileStore();
