/** Finds files and folders of a conversation's working tree by a part of their name. */
import { AsyncLock } from '@/utils/AsyncLock';
import { elapsedSince } from '@/utils/clock';
import { createFuzzyIndex, type FuzzyIndex } from '@/utils/fuzzySearch';
import { sessionRipgrep } from './ops/sessionFiles';

/** The name and path of a folder end with "/". */
export type FileSearchItem = {
  fileName: string;
  /** The folder that contains it, with "/" at the end; empty at the top of the tree. */
  filePath: string;
  /** Relative to the working directory. */
  fullPath: string;
  fileType: 'file' | 'folder';
};

type SessionFiles = {
  files: readonly FileSearchItem[];
  searchIndex: FuzzyIndex<FileSearchItem> | null;
  /** Epoch ms of the last listing that succeeded. */
  lastRefresh: number;
  refreshLock: AsyncLock;
};

const CACHE_TIMEOUT_MS = 300_000;
/** A search that has waited for another one's listing uses that. */
const JUST_LISTED_MS = 1_000;
const DEFAULT_LIMIT = 10;

export class FileSearchCache {
  private readonly sessions = new Map<string, SessionFiles>();

  constructor(private readonly listFiles: typeof sessionRipgrep) {}

  async search(
    sessionId: string,
    query: string,
    { limit = DEFAULT_LIMIT }: { limit?: number } = {},
  ): Promise<FileSearchItem[]> {
    const cache = this.getOrCreateSessionCache(sessionId);
    await this.ensureCacheValid(sessionId, cache);
    if (query.trim() === '') return cache.files.slice(0, limit);
    return cache.searchIndex?.search(query, limit) ?? [];
  }

  private getOrCreateSessionCache(sessionId: string): SessionFiles {
    const existing = this.sessions.get(sessionId);
    if (existing) return existing;
    const cache = { files: [], searchIndex: null, lastRefresh: 0, refreshLock: new AsyncLock() };
    this.sessions.set(sessionId, cache);
    return cache;
  }

  private async ensureCacheValid(sessionId: string, cache: SessionFiles): Promise<void> {
    if (cache.files.length > 0 && elapsedSince(cache.lastRefresh) <= CACHE_TIMEOUT_MS) return;
    await cache.refreshLock.inLock(() => this.refresh(sessionId, cache));
  }

  private async refresh(sessionId: string, cache: SessionFiles): Promise<void> {
    if (elapsedSince(cache.lastRefresh) < JUST_LISTED_MS) return;
    const { success, stdout } = await this.listFiles(sessionId, ['--files', '--follow']);
    // An old list serves better than none.
    if (!success || stdout === '') return;
    cache.files = filesAndFolders(stdout.split('\n').filter((line) => line.trim() !== ''));
    cache.lastRefresh = Date.now();
    cache.searchIndex = cache.files.length > 0 ? indexOf(cache.files) : null;
  }
}

const files = new FileSearchCache(sessionRipgrep);

/** Returns the best matches first. Without a query, returns the tree's first entries. */
export function searchFiles(
  sessionId: string,
  query: string,
  options?: { limit?: number },
): Promise<FileSearchItem[]> {
  return files.search(sessionId, query, options);
}

/** The files as they were listed, then the folders that contain them. */
export function filesAndFolders(paths: readonly string[]): FileSearchItem[] {
  const folders = new Set<string>();
  for (const path of paths) {
    for (let end = path.indexOf('/'); end >= 0; end = path.indexOf('/', end + 1)) {
      if (end > 0) folders.add(path.slice(0, end));
    }
  }
  return [
    ...paths.map((path): FileSearchItem => {
      const { fileName, filePath } = splitPath(path);
      return { fileName: fileName || path, filePath, fullPath: path, fileType: 'file' };
    }),
    ...Array.from(folders, (folder): FileSearchItem => {
      const { fileName, filePath } = splitPath(folder);
      return { fileName: `${fileName}/`, filePath, fullPath: `${folder}/`, fileType: 'folder' };
    }),
  ];
}

function splitPath(path: string): { fileName: string; filePath: string } {
  const nameStart = path.lastIndexOf('/') + 1;
  return { fileName: path.slice(nameStart), filePath: path.slice(0, nameStart) };
}

export function indexOf(items: readonly FileSearchItem[]): FuzzyIndex<FileSearchItem> {
  return createFuzzyIndex(items, [
    { weight: 0.7, text: ({ fileName }) => fileName },
    { weight: 0.3, text: ({ fullPath }) => fullPath },
  ]);
}
