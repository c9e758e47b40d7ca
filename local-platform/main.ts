import { parseArgs } from 'node:util';
import { startLocalPlatform } from './index';

const DEFAULT_PORT = 4100;

async function main() {
  const { values } = parseArgs({
    options: {
      port: { type: 'string' },
      web: { type: 'string' },
      folder: { type: 'string' },
      'long-conversations': { type: 'boolean' },
    },
  });
  const { url, account, close } = await startLocalPlatform({
    port: Number(values.port ?? DEFAULT_PORT),
    webFolder: values.web,
    folder: values.folder,
    withLongConversations: values['long-conversations'],
    log: (line) => console.log(line),
  });
  console.log(`The platform is at ${url}`);
  console.log(`Sign in with ${account.email} and the password ${account.password}`);
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void close());
}

main().catch((error: unknown) => {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
});
