// `npm start` and `npm run dev`: builds the app and serves it with the development server.
import { spawn } from 'node:child_process';
import { installPackages } from './install.js';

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
