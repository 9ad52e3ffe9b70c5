// Builds the app into dist/www, what its update server offers into dist/auto-update, and the development server into
// dist/server: `node tools/build.js [--dev] [--watch]`.
import { createHash } from 'node:crypto';
import { spawn } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  watch,
  writeFileSync,
} from 'node:fs';
import { basename, dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { zipSync } from 'fflate';
import { compile } from 'sass';
import { contentSecurityPolicy, isSigned, settings, texts, version } from './settings.js';

const WWW = 'dist/www';
const UPDATE = 'dist/auto-update';
/** Built beside the files that a running server still serves. */
let OUT = 'dist/building';
const ANGULAR_OUT = 'dist/app/browser';
const watching = process.argv.includes('--watch');
const development = watching || process.argv.includes('--dev');

/** Files of the set that the start-up loader and the updates know, in loading order. */
const LOADED = ['assets/js/lib.js', 'assets/js/app.js', 'assets/css/app.css', 'assets/css/themes/dark/dark.css'];
const FILES = [...LOADED, 'assets/css/themes/light/light.css', 'assets/sqlite.js', 'assets/sqlite3.wasm'];

const define = {
  QLM_SETTINGS: JSON.stringify(settings),
  QLM_TEXTS: JSON.stringify(texts),
  QLM_PRODUCTION: String(!development),
};
const bundle = {
  bundle: true,
  format: 'iife',
  minify: !development,
  sourcemap: true,
  define,
  logLevel: 'warning',
  // The database engine asks for its own address, which we tell it anyway.
  logOverride: { 'empty-import-meta': 'silent' },
};

const ng = 'node_modules/@angular/cli/bin/ng.js';
const angular = [ng, 'build', `--configuration=${development ? 'development' : 'production'}`];

function runAngular() {
  return new Promise((resolve, reject) => {
    const compiler = spawn(process.execPath, angular, { stdio: ['ignore', 'pipe', 'inherit'] });
    let output = '';
    compiler.stdout.on('data', (data) => (output += data));
    compiler.on('exit', (code) => {
      if (code === 0) return resolve();
      console.error(output);
      reject(new Error('The app does not compile'));
    });
  });
}

/** Only a desktop browser needs the database engine. The app's script finds it beside itself when asked for it. */
const separateSQLite = {
  name: 'separate SQLite',
  setup: ({ onResolve }) =>
    onResolve({ filter: /^@sqlite\.org\/sqlite-wasm$/ }, () => ({ path: '../sqlite.js', external: true })),
};

/** The build gives module scripts; the start-up loader adds classic ones. */
async function bundleApp() {
  await Promise.all([
    build({ ...bundle, entryPoints: { lib: `${ANGULAR_OUT}/polyfills.js` }, outdir: `${OUT}/assets/js` }),
    build({
      ...bundle,
      entryPoints: { app: `${ANGULAR_OUT}/main.js` },
      outdir: `${OUT}/assets/js`,
      plugins: [separateSQLite],
    }),
  ]);
}

async function bundleSQLite() {
  await build({
    ...bundle,
    entryPoints: { sqlite: '@sqlite.org/sqlite-wasm' },
    outdir: `${OUT}/assets`,
    format: 'esm',
  });
}

async function bundlePhone() {
  await build({ ...bundle, entryPoints: { cordova: 'phone/main.ts', fileServer: 'phone/fileServer.ts' }, outdir: OUT });
  await build({
    ...bundle,
    // The database engine and the maps are loaded when they are needed.
    entryPoints: { sqliteWorker: 'phone/sqliteWorker.ts', map: 'phone/map/drawMap.ts' },
    outdir: `${OUT}/assets/phone`,
    loader: { '.css': 'text' },
  });
}

async function bundleServer() {
  await build({
    entryPoints: { main: 'server/main.ts' },
    outdir: 'dist/server',
    bundle: true,
    platform: 'node',
    format: 'esm',
    packages: 'external',
    sourcemap: true,
    logLevel: 'warning',
  });
}

/** Becomes a part of the page. */
const AHEAD = 'www/assets/js/ahead.js';

function copyPage() {
  cpSync('www', OUT, { recursive: true, filter: (source) => !source.endsWith('.scss') && source !== AHEAD });
  const scripts = LOADED.filter((file) => file.endsWith('.js')).join(' ');
  const page = readFileSync('www/index.html', 'utf8')
    .replace('%CONTENT_SECURITY_POLICY%', contentSecurityPolicy)
    .replace('%SCRIPTS%', scripts)
    .replace('%AHEAD%', () => readFileSync(AHEAD, 'utf8').trim());
  writeFileSync(`${OUT}/index.html`, page);
  cpSync('node_modules/@sqlite.org/sqlite-wasm/dist/sqlite3.wasm', `${OUT}/assets/sqlite3.wasm`);
}

function compileStyles() {
  for (const name of ['app', 'themes/dark/dark', 'themes/light/light']) {
    const style = development ? 'expanded' : 'compressed';
    const { css } = compile(`www/assets/css/${name}.scss`, { style, loadPaths: ['node_modules', 'www/assets/css'] });
    writeFileSync(`${OUT}/assets/css/${name}.css`, css);
  }
}

function writeManifest() {
  const files = {};
  FILES.forEach((filename, index) => {
    const sha1 = createHash('sha1')
      .update(readFileSync(`${OUT}/${filename}`))
      .digest('hex');
    files[index + 1] = { version: sha1, filename, size: statSync(`${OUT}/${filename}`).size };
  });
  const setId = createHash('sha1').update(JSON.stringify(files)).digest('hex');
  const manifest = {
    files,
    load: LOADED,
    version: setId,
    versionReadable: version,
    isSigned,
    isAppStore: false,
    silentUpdate: true,
  };
  writeFileSync(`${OUT}/manifest.json`, JSON.stringify(manifest, null, 2));
}

/** For phones that have an older set: the manifest, and each file in an archive of its own. */
function writeUpdate() {
  rmSync(UPDATE, { recursive: true, force: true });
  for (const filename of FILES) {
    mkdirSync(`${UPDATE}/${dirname(filename)}`, { recursive: true });
    const archive = zipSync({ [basename(filename)]: readFileSync(`${OUT}/${filename}`) });
    writeFileSync(`${UPDATE}/${filename}.zip`, archive);
  }
  cpSync(`${OUT}/manifest.json`, `${UPDATE}/manifest.json`);
}

function buildPage() {
  copyPage();
  compileStyles();
}

/** Files are written one after the other; this long after the last one the set is complete. */
const SETTLED_MS = 500;

function rebuildOnChange() {
  const rebuildAfter = (folder, what) => {
    let pending;
    watch(folder, { recursive: true }, () => {
      clearTimeout(pending);
      pending = setTimeout(async () => {
        try {
          await what();
          writeManifest();
          console.log('Rebuilt. Reload the page.');
        } catch (error) {
          console.error(String(error));
        }
      }, SETTLED_MS);
    });
  };
  const compiler = spawn(process.execPath, [...angular, '--watch'], { stdio: ['ignore', 'ignore', 'inherit'] });
  process.on('exit', () => compiler.kill());
  rebuildAfter(ANGULAR_OUT, bundleApp);
  rebuildAfter('www', buildPage);
  rebuildAfter('phone', bundlePhone);
  // The phone's panel offers the tags and beacons of the demo company.
  rebuildAfter('server', () => Promise.all([bundleServer(), bundlePhone()]));
}

const STAMP = 'dist/built';
const SETTINGS = ['angular.json', 'package.json', 'package-lock.json', 'tsconfig.json', 'tsconfig.app.json'];
const SOURCES = ['core', 'phone', 'server', 'tools', 'www', ...SETTINGS];

/** Changes with every file that the build reads, and with its settings. */
function stampOfSources() {
  const files = SOURCES.flatMap((source) =>
    statSync(source).isFile() ? [source] : readdirSync(source, { recursive: true }).map((name) => `${source}/${name}`),
  );
  const built = files.filter((name) => !name.endsWith('.test.ts')).sort();
  const states = built.map((name) => [name, statSync(name).isFile() && statSync(name).mtimeMs]);
  const environment = Object.entries(process.env).filter(([name]) => name.startsWith('QLM_'));
  return createHash('sha1')
    .update(JSON.stringify([development, environment.sort(), states]))
    .digest('hex');
}

function isUpToDate(stamp) {
  const isBuilt = [STAMP, `${WWW}/manifest.json`, 'dist/server/main.js'].every((path) => existsSync(path));
  return isBuilt && readFileSync(STAMP, 'utf8') === stamp;
}

export async function buildAll() {
  const stamp = stampOfSources();
  if (!watching && isUpToDate(stamp)) return;
  rmSync(STAMP, { force: true });
  rmSync(OUT, { recursive: true, force: true });
  mkdirSync(OUT, { recursive: true });
  const app = runAngular().then(bundleApp);
  buildPage();
  await Promise.all([app, bundlePhone(), bundleServer(), bundleSQLite()]);
  writeManifest();
  if (!development) writeUpdate();
  rmSync(WWW, { recursive: true, force: true });
  renameSync(OUT, WWW);
  OUT = WWW;
  writeFileSync(STAMP, stamp);
  if (watching) rebuildOnChange();
}

// Others import it. The way to this file may lead over a link.
const [, started = ''] = process.argv;
if (existsSync(started) && realpathSync(started) === fileURLToPath(import.meta.url)) await buildAll();
