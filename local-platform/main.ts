import { parseArgs } from 'node:util';
import { startLocalPlatform } from './index';
import { takesPayments } from './server/balance';

const DEFAULT_PORT = 4100;

async function main() {
  const { values } = parseArgs({
    options: {
      port: { type: 'string' },
      web: { type: 'string' },
      folder: { type: 'string' },
      edition: { type: 'string' },
    },
  });
  const { url, desktopUrl, account, close } = await startLocalPlatform({
    port: Number(values.port ?? DEFAULT_PORT),
    webFolder: values.web,
    folder: values.folder,
    withLongConversations: true,
    withLaptop: true,
    isOfficialCloud: true,
    buildSettings: {
      // No edition both offers rented machines and takes payments for them.
      ...(takesPayments(values.edition) && { NORVO_HOSTED_MACHINES: 'on' }),
      ...(values.edition && { NORVO_BUILD_VARIANT: values.edition }),
    },
    log: (line) => console.log(line),
  });
  if (values.web) {
    console.log(`The app:            ${url}`);
    // Two names for this machine keep the two apart: windows of the same address share the browser's storage.
    console.log(`As a desktop app:   ${desktopUrl.replace('127.0.0.1', 'localhost')}`);
  } else {
    console.log(`The platform:       ${url}`);
  }
  console.log(`Sign in with:       ${account.email}\nand the password:   ${account.password}`);
  // These accounts have the same password. Ada accepts every request by herself.
  console.log('People to befriend: robin@norvo.example, noor@norvo.example, ada@norvo.example');
  // For an account of your own, which begins without a computer.
  console.log(`A new computer:     ${url}/computer`);
  console.log(`A device to pair:   ${url}/companion`);
  if (values.web && values.edition !== 'vessu') {
    console.log(`Machines to rent:   ${url}/settings/hosted-machines`);
  }
  console.log(
    'There are two machines. To switch the second: write “turn the laptop off” to the agent, or “on”.',
  );
  // Ctrl+C arrives twice: from the terminal, and from the command that started this process.
  let isOpen = true;
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.on(signal, () => {
      if (isOpen) void close();
      isOpen = false;
    });
  }
}

/** Another platform is not started beside a running one, since both would write to the same folder. */
function failureText(error: unknown): unknown {
  if (!(error instanceof Error)) return error;
  if (!('code' in error && error.code === 'EADDRINUSE' && 'port' in error)) return error.message;
  const port = Number(error.port);
  // The bundler of `npm run dev` expects the platform at this port.
  if (!process.argv.includes('--web')) {
    return `Port ${port} is in use, perhaps by \`npm start\`. End what uses it, and try again.`;
  }
  return `Port ${port} is in use. If that is the app, open http://127.0.0.1:${port}.
Otherwise choose another port: npm start -- --port ${port + 1}`;
}

main().catch((error: unknown) => {
  console.error(failureText(error));
  process.exitCode = 1;
});
