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

export function findChromium() {
  const candidates = [process.env.CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  for (const candidate of candidates.filter(Boolean)) {
    const found = spawnSync('which', [candidate], { encoding: 'utf8' });
    if (found.status === 0) return found.stdout.trim();
  }
  return undefined;
}

/** A browser for the end-to-end tests: by the machine's package manager, else by Playwright. */
export async function installChromium() {
  const found = findChromium();
  if (found) return found;
  console.log('Installing Chromium …');
  const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args) => run([...sudo, 'apt-get'][0], [...sudo, 'apt-get', ...args].slice(1));
  if (apt('update', '-qq') && apt('install', '-y', '-qq', 'chromium', 'fonts-roboto')) return findChromium();

  run('npx', ['playwright-core', 'install', '--with-deps', 'chromium']);
  const { chromium } = await import('playwright-core');
  if (!existsSync(chromium.executablePath())) {
    throw new Error('No Chromium: install one, or name it in the variable CHROMIUM');
  }
  return chromium.executablePath();
}
