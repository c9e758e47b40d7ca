/** `npm run dev`: as `npm start`, with the bundler's live reload in place of a finished build. */
import { spawn } from 'node:child_process';
import { ensurePackages } from './packages.mjs';

const BUNDLER = 'node_modules/expo/bin/cli';
/** The bundler asks a server for versions and reports its use unless told otherwise. */
const BUNDLER_ENVIRONMENT = { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };
const PLATFORM_PORT = '4100';

try {
  ensurePackages();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}

const children = [
  // The bundler listens on loopback only, like the platform, and on its IPv4 address, to which a phone's cable leads.
  spawn(process.execPath, ['--dns-result-order=ipv4first', BUNDLER, 'start', '--web', '--localhost'], {
    // A build with a server of its own calls that one; without it, a page calls whoever serves it.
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
