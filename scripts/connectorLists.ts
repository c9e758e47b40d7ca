/** Reads the two public lists of MCP servers from which the app's connector directory is made. */
import { parse } from 'yaml';
import { z } from 'zod';
import type { ConnectorDirectoryEntry } from '../src/sync/inbox/connectorDirectory';
import { optionalText, readRows } from '../src/utils/lenient';

/** What we add to the lists. */
export type ConnectorNotes = {
  /** Ids of the servers that we have tried from end to end. */
  verified: readonly string[];
  /** Short Chinese descriptions by the names of the servers. */
  descriptions: Readonly<Record<string, string>>;
};

type Category = 'productivity' | 'communication' | 'data' | 'dev' | 'life' | 'other';

const CATEGORY_WORDS: Record<Category, string> = {
  productivity: '效率类',
  communication: '通信类',
  data: '数据类',
  dev: '开发类',
  life: '生活类',
  other: '其他类',
};
const DESCRIBED_NAME_MAX_CHARS = 24;
const COMMIT_CHARS = 12;
const AVATAR_SIZE = 64;

/** What stands in the lists' own categories and headings, in the order in which it is looked for. */
const CATEGORY_SIGNS: readonly [Category, RegExp][] = [
  ['dev', /infra|devtools|devops|database|monitoring|documentation|blockchain|\btools\b/i],
  ['productivity', /productivity|office|collaboration|automation/i],
  ['communication', /communication|social|messaging|email/i],
  ['data', /data|finance|analytics/i],
  ['life', /travel|weather|music|home|commerce|entertainment|health/i],
];

const ServerSchema = z.object({
  name: z.string(),
  type: optionalText,
  meta: z.object({ category: optionalText }).catch({}),
  about: z.object({ title: optionalText, description: optionalText, icon: optionalText }).catch({}),
  source: z.object({ project: optionalText }).catch({}),
  remote: z.object({ transport_type: optionalText, url: optionalText }).catch({}),
  config: z.object({ secrets: z.unknown() }).catch({ secrets: [] }),
});
const SecretSchema = z.object({ name: z.string(), env: optionalText });

/** One `server.yaml` of the Docker registry. Null for what can't be connected without Docker's own software. */
export function readRegistryServer(
  file: string,
  yaml: string,
  commit: string,
): ConnectorDirectoryEntry | null {
  const server = ServerSchema.safeParse(parse(yaml)).data;
  const homepage = webAddress(server?.source.project);
  const remoteUrl = webAddress(server?.remote.url) || null;
  if (!server || !(homepage || remoteUrl)) return null;
  const { about, remote } = server;
  return {
    id: `docker:${slugOf(homepage || remoteUrl || '')}`,
    name: about.title?.trim() || server.name,
    description: '',
    category: categoryOf(server.meta.category ?? ''),
    source: 'docker/mcp-registry',
    sourceRef: refOf(file, commit),
    homepage,
    transport: remoteUrl ? remote.transport_type || 'unknown' : 'stdio',
    remoteUrl,
    iconUrl: webAddress(about.icon),
    secrets: readRows(server.config.secrets, SecretSchema),
    official: false,
    verified: false,
    sourceDescription: about.description?.trim() ?? '',
  };
}

const HEADING = /^#+\s+(.*)$/;
const LINK = /\]\((https?:\/\/[^)\s]+)\)/;

/** The servers in the tables of the Chinese list's README. Tables that list anything else have other columns. */
export function readChineseList(markdown: string, commit: string): ConnectorDirectoryEntry[] {
  const entries: ConnectorDirectoryEntry[] = [];
  let heading = '';
  let isServerTable = false;
  for (const line of markdown.split(/\r?\n/)) {
    heading = HEADING.exec(line)?.[1]?.trim() ?? heading;
    if (!line.startsWith('|')) {
      isServerTable = false;
      continue;
    }
    const [name = '', server = '', notes = ''] = line
      .split('|')
      .slice(1)
      .map((cell) => cell.trim());
    if (server === 'Server') {
      isServerTable = true;
      continue;
    }
    // A dash says that there is no server yet, whatever else the cell links to.
    const homepage = server.startsWith('—') ? '' : (LINK.exec(server)?.[1] ?? '');
    if (!isServerTable || !name || !homepage) continue;
    entries.push({
      id: `china:${slugOf(homepage)}`,
      name,
      description: '',
      category: categoryOf(heading),
      source: 'awesome-china-mcp',
      sourceRef: refOf(`README.md#${anchorOf(heading)}`, commit),
      homepage,
      transport: 'unknown',
      remoteUrl: null,
      iconUrl: iconOf(homepage),
      secrets: [],
      official: server.startsWith('🏢'),
      verified: false,
      sourceDescription: notes === '—' ? '' : notes,
    });
  }
  return entries;
}

/** With our notes, and with ids that differ also where one repository holds several servers. */
export function completeEntries(
  entries: readonly ConnectorDirectoryEntry[],
  { verified, descriptions }: ConnectorNotes,
): ConnectorDirectoryEntry[] {
  const taken = new Set<string>();
  return entries.map((entry) => {
    let id = entry.id;
    for (let copy = 2; taken.has(id); copy++) id = `${entry.id}-${copy}`;
    taken.add(id);
    const own = Object.hasOwn(descriptions, entry.name) ? descriptions[entry.name] : undefined;
    return { ...entry, id, description: own ?? plainDescription(entry), verified: verified.includes(id) };
  });
}

function plainDescription({ name, category }: ConnectorDirectoryEntry): string {
  const letters = [...name];
  const shown =
    letters.length > DESCRIBED_NAME_MAX_CHARS
      ? `${letters.slice(0, DESCRIBED_NAME_MAX_CHARS).join('')}…`
      : name;
  return `${CATEGORY_WORDS[categoryOf(category)]}连接器，让 Wobba 调用「${shown}」`;
}

function categoryOf(words: string): Category {
  if (isCategory(words)) return words;
  return CATEGORY_SIGNS.find(([, sign]) => sign.test(words))?.[0] ?? 'other';
}

function isCategory(word: string): word is Category {
  return Object.hasOwn(CATEGORY_WORDS, word);
}

/** Of a repository its owner and name, of any other page its host and path. */
function slugOf(address: string): string {
  const { hostname, pathname } = new URL(address);
  const parts = pathname.split('/').filter(Boolean);
  if (isRepository(address))
    return parts
      .slice(0, 2)
      .join('__')
      .replace(/\.git$/, '');
  return [hostname, ...parts].join('-').replace(/[^\w.-]+/g, '-');
}

function isRepository(address: string): boolean {
  const { hostname, pathname } = new URL(address);
  return /^(?:github|gitlab|gitee)\.com$/.test(hostname) && pathname.split('/').filter(Boolean).length > 1;
}

/** The owner's picture, else the site's icon. */
function iconOf(homepage: string): string {
  const { hostname, origin, pathname } = new URL(homepage);
  const [owner] = pathname.split('/').filter(Boolean);
  return hostname === 'github.com' && owner
    ? `https://github.com/${owner}.png?size=${AVATAR_SIZE}`
    : `${origin}/favicon.ico`;
}

/** Empty for anything that is no web page; some addresses have places to fill in. */
function webAddress(address: string | undefined): string {
  return address && /^https?:\/\/[^{}\s]+$/.test(address) && URL.canParse(address) ? address : '';
}

function refOf(place: string, commit: string): string {
  return `${place}@${commit.slice(0, COMMIT_CHARS)}`;
}

/** As the repository's site makes them from headings. */
function anchorOf(heading: string): string {
  return heading
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s_-]/gu, '')
    .replace(/\s/g, '-');
}
