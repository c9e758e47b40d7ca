/** `npm run dev`: like `npm start`, but with the bundler's live reload instead of a finished build. */
import { spawn } from 'node:child_process';
import { ensurePackages } from './packages.mjs';

const BUNDLER = 'node_modules/expo/bin/cli';
/** By default, the bundler requests versions from a server and reports its usage. */
const BUNDLER_ENVIRONMENT = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };
const PLATFORM_PORT = '4100';

try {
  ensurePackages();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}

const children = [
  // Like the platform, the bundler only listens on loopback, with the IPv4 address that a phone's USB connection
  // forwards.
  spawn(process.execPath, ['--dns-result-order=ipv4first', BUNDLER, 'start', '--web', '--localhost'], {
    // A build that names a server uses that one. Without it, a page uses the server from which it was loaded.
    env: {
      NORVO_HOSTED_MACHINES: 'on',
      ...BUNDLER_ENVIRONMENT,
      NORVO_PELLU_SERVER_URL: `http://127.0.0.1:${PLATFORM_PORT}`,
    },
    stdio: 'inherit',
  }),
  spawn(process.execPath, ['--import', 'tsx', 'local-platform/main.ts', '--port', PLATFORM_PORT], {
    stdio: 'inherit',
  }),
];
const endAll = () => {
  for (const child of children) child.kill('SIGTERM');
};
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, endAll);
for (const child of children) child.on('exit', endAll);
