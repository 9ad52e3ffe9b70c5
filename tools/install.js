// Installs what is missing, so that a fresh clone needs nothing but Node.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

const run = (command, args) => spawnSync(command, args, { stdio: 'inherit' }).status === 0;

/** True when the installed packages are those of the lock file. */
function packagesAreCurrent() {
  const [wanted, installed] = ['package-lock.json', 'node_modules/.package-lock.json'];
  if (!existsSync(installed)) return false;
  const versions = (file) => {
    const { packages } = JSON.parse(readFileSync(file, 'utf8'));
    return new Map(Object.entries(packages).map(([path, { version }]) => [path, version]));
  };
  const have = versions(installed);
  return Object.entries(JSON.parse(readFileSync(wanted, 'utf8')).packages).every(
    ([path, entry]) => path === '' || entry.optional || have.get(path) === entry.version,
  );
}

export function installPackages() {
  if (packagesAreCurrent()) return;
  console.log('Installing packages …');
  // Only errors: some packages name a newer Node than they need.
  if (!run('npm', ['ci', '--loglevel=error'])) throw new Error('The packages could not be installed');
}

async function findChromium() {
  const candidates = [process.env.CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  for (const candidate of candidates.filter(Boolean)) {
    const found = spawnSync('which', [candidate], { encoding: 'utf8' });
    if (found.status === 0) return found.stdout.trim();
  }
  const { chromium } = await import('playwright-core');
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : undefined;
}

function installByPackageManager() {
  const [command, ...start] = process.getuid?.() === 0 ? ['apt-get'] : ['sudo', '-n', 'apt-get'];
  const apt = (...args) => run(command, [...start, ...args]);
  return apt('update', '-qq') && apt('install', '-y', '-qq', 'chromium', 'fonts-roboto');
}

function installByPlaywright() {
  const install = (...options) => run('npx', ['playwright-core', 'install', ...options, 'chromium']);
  // The system libraries that it needs are often there, and only an administrator may add them.
  return install('--with-deps') || install();
}

/** A browser for the end-to-end tests. */
export async function installChromium() {
  const found = await findChromium();
  if (found) return found;
  console.log('Installing Chromium …');
  if (!installByPackageManager()) installByPlaywright();
  const installed = await findChromium();
  if (!installed) throw new Error('No Chromium: install one, or name it in the variable CHROMIUM');
  return installed;
}
