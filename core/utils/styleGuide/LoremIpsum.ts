/**
 * Gives one paragraph as the short text, and nine copies of it, joined by spaces, as the long one.
 */
const short =
  'Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna ' +
  'aliqua. Ut enim ad minim veniam, quis nostrud exercitation ullamco laboris nisi ut aliquip ex ea commodo consequat.';

/** Filler texts. */
export const LoremIpsum = { short, long: Array<string>(9).fill(short).join(' ') };
