/** A tab that is being reloaded lets the databases go a moment later. */
const PATIENCE_MS = 1000;

/**
 * Two tabs of a desktop browser would write their databases over each other. So only one gets them, until it is closed.
 * A phone has one page, and a page without encryption cannot tell.
 */
export async function isOnlyTab(): Promise<boolean> {
  if (window.cordova || !('locks' in navigator)) return true;
  return new Promise((resolve) => {
    const keep = () => {
      resolve(true);
      return new Promise(() => undefined);
    };
    navigator.locks
      .request('quillmaren', { signal: AbortSignal.timeout(PATIENCE_MS) }, keep)
      .catch(() => resolve(false));
  });
}
