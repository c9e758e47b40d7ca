/** Reads the two public lists of MCP servers from which the app's connector directory is made. */
import { parse } from 'yaml';
import { z } from 'zod';
import { type ConnectorDirectoryEntry, fillerDescription } from '../src/sync/inbox/connectorDirectory';
import { optionalText, readRows } from '../src/utils/lenient';

/** Our own additions to the lists. */
export type ConnectorNotes = {
  /** The ids of servers that we have tested completely. */
  verified: readonly string[];
  /** Short Chinese descriptions, by server name. */
  descriptions: Readonly<Record<string, string>>;
  /**
   * The first servers of the directory, by their names in the Chinese list. Some have been removed from that list
   * since.
   */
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

/** The categories and headings of the lists for each category of ours, in the order in which they are tested. */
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
      /** The folder of the server, when its repository contains several. */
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
 * Reads one `server.yaml` of the Docker registry. Returns null for a server that needs Docker's own software, and for
 * one that is no longer maintained. The registry's name distinguishes servers in the same repository.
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

/** Reads the servers in the tables of the Chinese list's README. Tables with anything else have other columns. */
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
    // A dash means that there is no server yet, whatever else the cell links to.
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

/** Adds our notes, puts the entries into the directory's order, and makes their ids unique. */
export function completeEntries(
  entries: readonly ConnectorDirectoryEntry[],
  { verified, descriptions, opening }: ConnectorNotes,
): ConnectorDirectoryEntry[] {
  const first = opening.map(({ name, category }) => ({
    ...(entries.find((entry) => entry.name === name && entry.source === CHINESE_LIST) ?? unlisted(name)),
    category,
  }));
  const taken = new Set<string>();
  // The lists also contain the first servers of the directory, and may list a server under two headings.
  const all = [...first, ...entries].filter(({ id, name }) => {
    const server = `${id} ${name}`;
    return !taken.has(server) && taken.add(server);
  });
  const uses = new Map<string, number>();
  for (const { id } of all) uses.set(id, (uses.get(id) ?? 0) + 1);
  return all.map((entry) => {
    // When the list changes, a number could move to another server, and with it the mark of a tested one.
    const id = uses.get(entry.id) === 1 ? entry.id : `${entry.id}__${nameSlugOf(entry.name)}`;
    const own = Object.hasOwn(descriptions, entry.name) ? descriptions[entry.name] : undefined;
    return { ...entry, id, description: own ?? plainDescription(entry), verified: verified.includes(id) };
  });
}

/** An entry for a server of which only the name is known. */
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

/** The address of the server's own folder, when the repository contains more than the server. */
function homepageOf({ project, branch, directory, dockerfile }: z.infer<typeof ServerSchema>['source']) {
  const repository = webAddress(project).replace(/\.git$/, '');
  const folder = directory || folderOfDockerfile(dockerfile);
  if (!(folder || branch) || !repository.startsWith('https://github.com/')) return repository;
  const place = [branch || 'HEAD', folder].filter(Boolean).join('/');
  return webAddress(`${repository}/tree/${place}`) || repository;
}

/** Empty when the folder only contains Docker's own files. */
function folderOfDockerfile(dockerfile = ''): string {
  const folder = dockerfile.replace(/^\.?\/|\/?[^/]*$/g, '');
  return /docker|build|deploy|container/i.test(folder) ? '' : folder;
}

/** The owner and name of a repository, or the host and path of any other page. */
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

/** The owner's picture, or else the site's icon. */
function iconOf(homepage: string): string {
  const { hostname, origin, pathname } = new URL(homepage);
  const [owner] = pathname.split('/').filter(Boolean);
  return hostname === 'github.com' && owner
    ? `https://github.com/${owner}.png?size=${AVATAR_SIZE}`
    : `${origin}/favicon.ico`;
}

/** Empty for anything but a web page. Some addresses contain placeholders. */
function webAddress(address: string | undefined): string {
  return address && /^https?:\/\/[^{}\s]+$/.test(address) && URL.canParse(address) ? address : '';
}

function refOf(place: string, commit: string): string {
  return `${place}@${commit.slice(0, COMMIT_CHARS)}`;
}

/** The anchor that the repository's site creates for a heading. */
function anchorOf(heading: string): string {
  return heading
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s_-]/gu, '')
    .replace(/\s/g, '-');
}
