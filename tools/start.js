// `npm start` and `npm run dev`: builds the app and serves it with the development server.
import { spawn } from 'node:child_process';
import { watch } from 'node:fs';
import { installPackages } from './install.js';

installPackages();
console.log('Building …');
const { buildAll } = await import('./build.js');
await buildAll();

const startServer = () => spawn(process.execPath, ['dist/server/main.js'], { stdio: 'inherit' });
let server = startServer();
const end = () => {
  server.kill();
  process.exit();
};
process.on('SIGINT', end).on('SIGTERM', end);

if (process.argv.includes('--watch')) {
  let pending;
  watch('dist/server', () => {
    clearTimeout(pending);
    pending = setTimeout(() => {
      server.kill();
      server = startServer();
    }, 300);
  });
} else {
  server.on('exit', (code) => process.exit(code ?? 0));
}
