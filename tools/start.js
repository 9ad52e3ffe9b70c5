// `npm start` and `npm run dev`: builds the app and serves it with the development server.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { installPackages } from './install.js';

const port = Number(process.env.PORT || 8100);
if (!(await isFree(port))) {
  console.error(`Port ${port} is taken. Choose another: PORT=${port + 1} npm start`);
  process.exit(1);
}

installPackages();
console.log('Building …');
const { buildAll } = await import('./build.js');
await buildAll();

// With `--watch` Node starts the server anew when its own code was rebuilt.
const watching = process.argv.includes('--watch') ? ['--watch', '--watch-preserve-output'] : [];
const server = spawn(process.execPath, [...watching, 'dist/server/main.js'], { stdio: 'inherit' });
server.on('exit', (code) => process.exit(code ?? 0));
process.on('exit', () => server.kill());
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit());

/** Before anything is built: the app that runs there may be this one. */
function isFree(wanted) {
  return new Promise((resolve) => {
    const probe = createServer();
    probe.once('error', ({ code }) => resolve(code !== 'EADDRINUSE'));
    probe.listen(wanted, process.env.HOST, () => probe.close(() => resolve(true)));
  });
}
