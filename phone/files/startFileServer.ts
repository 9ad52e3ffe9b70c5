const PATIENCE_MS = 3000;

/** Resolves when the page can show the phone's files, or when it has to start without. */
export async function startFileServer(): Promise<void> {
  const server = navigator.serviceWorker;
  if (!server) return;
  const controlled = new Promise((resolve) => server.addEventListener('controllerchange', resolve, { once: true }));
  try {
    const { active } = await server.register('fileServer.js');
    if (server.controller) return;
    active?.postMessage('claim'); // a forced reload leaves the page without its server
    await Promise.race([controlled, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
  } catch (error) {
    console.warn('The simulated phone cannot show its files in this page', error);
  }
}
