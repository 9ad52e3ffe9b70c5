/*
 * Starts the server on the port and host from the environment, then prints its address and the
 * ways to log in.
 */
import { fileURLToPath } from 'node:url';
import { createServer } from 'server/createServer';

/**
 * An empty PORT gives 8100 just as a missing one does.
 */
const port = Number(process.env.PORT || 8100);
// The build lays the app beside the server.
const server = await createServer({ www: fileURLToPath(new URL('../www', import.meta.url)) });

try {
  const address = await server.listen(port, process.env.HOST);
  console.log(`
  Quillmaren   ${address}/
  on a phone   ${address}/?phone=android
               ${address}/?phone=ios
  log in as    guard / guard, supervisor / supervisor, or with the card 04A2B3C4
  requests     ${address}/dev/requests
`);
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  console.error(code === 'EADDRINUSE' ? `Port ${port} is taken. Choose another: PORT=8101 npm start` : message);
  // Unlike process.exit(), this lets pending output finish first.
  process.exitCode = 1;
}
