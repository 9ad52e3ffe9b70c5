import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';

/**
 * Tries again what got no answer, once and in the same session, as soon as the server answers anything: a phone with a
 * weak signal never says that it was offline. Returns what calls it off.
 */
export function onNextAnswer(work: () => void): () => void {
  const hooks = service(HookService);
  const { RESPONSE, RESET_APP } = hooks.HOOK;
  return hooks.register(RESPONSE, () => work(), { cleanupOnExecution: true, cleanupHook: RESET_APP });
}
