/*
 * Bundles the phone with esbuild into a new temporary folder, adds the files it loads at run time,
 * and gives the folder's path. Source paths are relative, so it has to run from the project's
 * root.
 */
import { copyFileSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';

/**
 * Plain scripts run in order, so `cordova.js` has run before `zone.js` starts.
 */
const PAGE = `<!doctype html><html lang="en"><head><title>Trial</title>
  <script src="cordova.js"></script><script src="assets/zone.js"></script></head><body>The app</body></html>`;

/** A folder with the simulated phone, the zones that the app's libraries bring, and an empty app. */
export async function buildPage(): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), 'phone-page-'));
  const options = { bundle: true, format: 'iife', logLevel: 'error' } as const;
  await build({
    ...options,
    entryPoints: { cordova: 'phone/main.ts', fileServer: 'phone/fileServer.ts' },
    outdir: folder,
  });
  await build({
    ...options,
    entryPoints: { sqliteWorker: 'phone/sqliteWorker.ts', map: 'phone/map/drawMap.ts' },
    outdir: join(folder, 'assets/phone'),
    loader: { '.css': 'text' },
  });
  // The worker lies in `assets/phone/` and asks for `../sqlite3.wasm`, which leads to
  // `assets/sqlite3.wasm`.
  copyFileSync('node_modules/@sqlite.org/sqlite-wasm/dist/sqlite3.wasm', join(folder, 'assets/sqlite3.wasm'));
  copyFileSync('node_modules/zone.js/bundles/zone.umd.js', join(folder, 'assets/zone.js'));
  writeFileSync(join(folder, 'index.html'), PAGE);
  return folder;
}
