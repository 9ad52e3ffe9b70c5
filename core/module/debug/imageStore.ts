import { KeyStore } from 'core/utils/storage/KeyStore';

/** The databases of a desktop browser: a day's log alone is more than the local storage holds. */
export const imageStore = new KeyStore<Uint8Array>('qlm_databases', 'images');
