import { SYMBOLS } from 'core/utils/helpers/texts';

const LENGTH = 5;
const VALUES = SYMBOLS.length ** LENGTH;

let next = Math.floor(Math.random() * VALUES);

/**
 * The hash of a new data class instance. It starts anywhere and walks through all values, so that none comes twice
 * within a run: two models with one hash would become one when the session is restored.
 */
export function modelHash(): string {
  let rest = next;
  next = (next + 1) % VALUES;
  let hash = '';
  for (let i = 0; i < LENGTH; i++) {
    hash += SYMBOLS[rest % SYMBOLS.length];
    rest = Math.floor(rest / SYMBOLS.length);
  }
  return hash;
}
