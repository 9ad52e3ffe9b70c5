import { Memory } from 'phone/bridge/Memory';
import { kind } from 'phone/bridge/platform';

/** The Android phone and the iPhone are two phones: each remembers its own. */
export const memory = new Memory(`phone-${kind}`);
