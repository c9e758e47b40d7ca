/**
 * Creates the app's directory of public MCP servers from local checkouts of the two lists: `npx tsx
 * scripts/importConnectors.mts MCP_REGISTRY AWESOME_CHINA_MCP`. A folder that is not itself a checkout needs its
 * commit, as in `FOLDER@COMMIT`. Our own additions are in connectorNotes.json.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ConnectorDirectory, ConnectorDirectorySource } from '../src/sync/inbox/connectorDirectory';
import { completeEntries, readChineseList, readRegistryServer } from './connectorLists';
import notes from './connectorNotes.json';

const LICENSES = 'public/licenses';
/** Set `CONNECTOR_DIRECTORY` to try the script without changing the app's own directory. */
const DOCUMENT = process.env.CONNECTOR_DIRECTORY || 'src/assets/connectorDirectory.json';

const COMMENT =
  'Written by scripts/importConnectors.mts from the lists in "sources": change nothing here by hand. scripts/connectorNotes.json lists the ids of the entries that were tested end to end; these are "verified".';

const [registry, china] = process.argv.slice(2).map(checkoutOf);
if (!registry || !china) throw new Error('Name the checkouts of mcp-registry and awesome-china-mcp.');

const servers = join(registry.folder, 'servers');
const entries = completeEntries(
  [
    ...readChineseList(readFileSync(join(china.folder, 'README.md'), 'utf8'), china.commit),
    ...readdirSync(servers)
      .sort()
      .filter((name) => existsSync(join(servers, name, 'server.yaml')))
      .flatMap((name) => {
        const yaml = readFileSync(join(servers, name, 'server.yaml'), 'utf8');
        return readRegistryServer(`servers/${name}/server.yaml`, yaml, registry.commit) ?? [];
      }),
  ],
  notes,
);
const sources = [
  sourceOf(registry, 'docker/mcp-registry', 'MIT', 'https://github.com/docker/mcp-registry'),
  sourceOf(china, 'awesome-china-mcp', 'CC0-1.0', 'https://github.com/zackchewa/awesome-china-mcp'),
];
const directory: ConnectorDirectory = { sources, entries };
writeFileSync(DOCUMENT, `${JSON.stringify({ $comment: COMMENT, ...directory }, null, 2)}\n`);
console.log(`${entries.length} servers are in ${DOCUMENT}.`);

type Checkout = { folder: string; commit: string };

function checkoutOf(place: string): Checkout {
  const [, folder = place, given] = /^(.*)@([\da-f]{40})$/.exec(place) ?? [];
  if (given) return { folder, commit: given };
  // In a folder within another checkout, git would return that checkout's commit.
  if (!existsSync(join(folder, '.git'))) throw new Error(`${folder} is no checkout: add @ and its commit.`);
  const commit = execFileSync('git', ['-C', folder, 'rev-parse', 'HEAD'], { encoding: 'utf8' }).trim();
  return { folder, commit };
}

/** Copies the license to the app's documents, since it must be distributed with the entries. */
function sourceOf(
  { folder, commit }: Checkout,
  name: string,
  license: string,
  url: string,
): ConnectorDirectorySource {
  const licenseFile = `${LICENSES}/${name.replace('/', '-')}.txt`;
  if (!process.env.CONNECTOR_DIRECTORY) {
    mkdirSync(LICENSES, { recursive: true });
    copyFileSync(join(folder, 'LICENSE'), licenseFile);
  }
  return { name, license, licenseFile, url, commit };
}
