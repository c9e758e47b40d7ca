/** Reads the two public lists of MCP servers from which the app's connector directory is made. */
import { parse } from 'yaml';
import { z } from 'zod';
import { type ConnectorDirectoryEntry, fillerDescription } from '../src/sync/inbox/connectorDirectory';
import { optionalText, readRows } from '../src/utils/lenient';

/** What we add to the lists. */
export type ConnectorNotes = {
  /** Ids of the servers that we have tried from end to end. */
  verified: readonly string[];
  /** Short Chinese descriptions by the names of the servers. */
  descriptions: Readonly<Record<string, string>>;
  /** The servers with which the directory opens, by their names in the Chinese list. Some have left it since. */
  opening: readonly { name: string; category: string }[];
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
const CHINESE_LIST = 'awesome-china-mcp';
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
  source: z
    .object({
      project: optionalText,
      branch: optionalText,
      /** Where the repository holds several servers. */
      directory: optionalText,
      dockerfile: optionalText,
    })
    .catch({}),
  remote: z.object({ transport_type: optionalText, url: optionalText }).catch({}),
  config: z.object({ secrets: z.unknown() }).catch({ secrets: [] }),
});
const SecretSchema = z.object({ name: z.string(), env: optionalText });

const ARCHIVED = /\(archived\)/i;

/**
 * One `server.yaml` of the Docker registry. Null for what can't be connected without Docker's own software, and for what
 * nobody looks after any more. The registry's own name tells servers of one repository apart.
 */
export function readRegistryServer(
  file: string,
  yaml: string,
  commit: string,
): ConnectorDirectoryEntry | null {
  const server = ServerSchema.safeParse(parse(yaml)).data;
  if (!server || ARCHIVED.test(server.about.title ?? '')) return null;
  const homepage = homepageOf(server.source);
  const remoteUrl = webAddress(server.remote.url) || null;
  if (!(homepage || remoteUrl)) return null;
  const { about, remote } = server;
  return {
    id: `docker:${server.name}`,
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
      source: CHINESE_LIST,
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

/** With our notes, in the order of the directory, and each with an id of its own. */
export function completeEntries(
  entries: readonly ConnectorDirectoryEntry[],
  { verified, descriptions, opening }: ConnectorNotes,
): ConnectorDirectoryEntry[] {
  const first = opening.map(({ name, category }) => ({
    ...(entries.find((entry) => entry.name === name && entry.source === CHINESE_LIST) ?? unlisted(name)),
    category,
  }));
  const taken = new Set<string>();
  // The lists hold what the directory opens with, too, and may name a server under two headings.
  const all = [...first, ...entries].filter(({ id, name }) => {
    const server = `${id} ${name}`;
    return !taken.has(server) && taken.add(server);
  });
  const uses = new Map<string, number>();
  for (const { id } of all) uses.set(id, (uses.get(id) ?? 0) + 1);
  return all.map((entry) => {
    // A number would pass from one to another, and with it the mark of a tested one, when the list changes.
    const id = uses.get(entry.id) === 1 ? entry.id : `${entry.id}__${nameSlugOf(entry.name)}`;
    const own = Object.hasOwn(descriptions, entry.name) ? descriptions[entry.name] : undefined;
    return { ...entry, id, description: own ?? plainDescription(entry), verified: verified.includes(id) };
  });
}

/** All that is known of it is its name. */
function unlisted(name: string): ConnectorDirectoryEntry {
  return {
    id: `china:${nameSlugOf(name)}`,
    name,
    description: '',
    category: '',
    source: CHINESE_LIST,
    sourceRef: '',
    homepage: '',
    transport: 'unknown',
    remoteUrl: null,
    iconUrl: '',
    secrets: [],
    official: false,
    verified: false,
    sourceDescription: '',
  };
}

function plainDescription({ name, category }: ConnectorDirectoryEntry): string {
  const letters = [...name];
  const shown =
    letters.length > DESCRIBED_NAME_MAX_CHARS
      ? `${letters.slice(0, DESCRIBED_NAME_MAX_CHARS).join('')}…`
      : name;
  return fillerDescription(CATEGORY_WORDS[categoryOf(category)], shown);
}

function categoryOf(words: string): Category {
  if (isCategory(words)) return words;
  return CATEGORY_SIGNS.find(([, sign]) => sign.test(words))?.[0] ?? 'other';
}

function isCategory(word: string): word is Category {
  return Object.hasOwn(CATEGORY_WORDS, word);
}

/** The server's own folder, where the repository holds more than the server. */
function homepageOf({ project, branch, directory, dockerfile }: z.infer<typeof ServerSchema>['source']) {
  const repository = webAddress(project).replace(/\.git$/, '');
  const folder = directory || folderOfDockerfile(dockerfile);
  if (!(folder || branch) || !repository.startsWith('https://github.com/')) return repository;
  const place = [branch || 'HEAD', folder].filter(Boolean).join('/');
  return webAddress(`${repository}/tree/${place}`) || repository;
}

/** Empty where the folder holds nothing but Docker's own files. */
function folderOfDockerfile(dockerfile = ''): string {
  const folder = dockerfile.replace(/^\.?\/|\/?[^/]*$/g, '');
  return /docker|build|deploy|container/i.test(folder) ? '' : folder;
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

function nameSlugOf(name: string): string {
  return name
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-|-$/g, '');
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
