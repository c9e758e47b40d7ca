/*
 * Describes files and folders on disk with synchronous calls. The listings carry two paths side by
 * side: the real one, used for reading, and a relative one with "/" between names, which is what
 * callers get back. One function lists a single folder, and both the nested tree and the flat list
 * of files call it again for each folder they enter, so its order and its treatment of links hold
 * for them too.
 */
import { createHash } from 'node:crypto';
import { type Dirent, readdirSync, readFileSync, statSync } from 'node:fs';
import { basename, extname, join } from 'node:path';

export type FileEntry = {
  name: string;
  path: string;
  type: 'directory' | 'file';
  size: number;
  mtimeMs: number;
};
export type FileTree = FileEntry & { children?: FileTree[] };

const LISTED_MAX = 5000;
const SKIPPED_FOLDERS = new Set(['.git', 'node_modules']);

const MIME_TYPES = new Map([
  ['.md', 'text/markdown'],
  ['.txt', 'text/plain'],
  ['.csv', 'text/csv'],
  ['.json', 'application/json'],
  ['.html', 'text/html'],
  ['.pdf', 'application/pdf'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.webp', 'image/webp'],
  ['.svg', 'image/svg+xml'],
  ['.mp4', 'video/mp4'],
  ['.mp3', 'audio/mpeg'],
  ['.xls', 'application/vnd.ms-excel'],
  ['.docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['.xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['.pptx', 'application/vnd.openxmlformats-officedocument.presentationml.presentation'],
]);

/**
 * The case of the extension doesn't matter: "A.PNG" gives image/png. An unknown or absent
 * extension gives the general binary type.
 */
export const mimeOf = (path: string) =>
  MIME_TYPES.get(extname(path).toLowerCase()) ?? 'application/octet-stream';

/**
 * Reads the whole file into memory before hashing it.
 */
export const hashOfFile = (path: string) => createHash('sha256').update(readFileSync(path)).digest('hex');

const isFolder = (entry: Dirent) => entry.isDirectory();

export function describeFile(path: string, relativePath: string): FileEntry {
  // Throws when the path no longer exists, so a file that vanishes during a listing makes the
  // whole listing fail.
  const stats = statSync(path);
  const type = stats.isDirectory() ? 'directory' : 'file';
  return { name: basename(path), path: relativePath, type, size: stats.size, mtimeMs: stats.mtimeMs };
}

/** The contents of a folder, folders first. Links are left out, since they may lead anywhere. */
export function listFolder(folder: string, relativePath: string, hidden = true): FileEntry[] {
  // The entries tell their own type without following links, so a link is neither folder nor file
  // and drops out. In the sort, a folder compared with a file gives 1 or -1; two of a kind give 0,
  // and their names decide.
  return readdirSync(folder, { withFileTypes: true })
    .filter((entry) => (isFolder(entry) || entry.isFile()) && (hidden || !entry.name.startsWith('.')))
    .sort((a, b) => Number(isFolder(b)) - Number(isFolder(a)) || a.name.localeCompare(b.name))
    .map(({ name }) =>
      describeFile(join(folder, name), relativePath === '.' ? name : `${relativePath}/${name}`),
    );
}

/**
 * A depth of 1 gives only the folder's own entries, and 2 adds the contents of its subfolders.
 * Skipped folders and those at the last level still appear, but without children, whereas an empty
 * folder that was read has an empty list.
 */
export function readTree(folder: string, relativePath: string, depth: number): FileTree[] {
  return listFolder(folder, relativePath).map((entry) =>
    entry.type === 'directory' && depth > 1 && !SKIPPED_FOLDERS.has(entry.name)
      ? { ...entry, children: readTree(join(folder, entry.name), entry.path, depth - 1) }
      : entry,
  );
}

/** The paths of all files in and below a folder, as a search tool lists them. */
export function listFiles(folder: string, relativePath = '.'): string[] {
  const found: string[] = [];
  // Hidden names are left out here, unlike in the tree. Folders are entered but not reported
  // themselves.
  for (const entry of listFolder(folder, relativePath, false)) {
    if (found.length >= LISTED_MAX) break;
    if (entry.type === 'file') found.push(entry.path);
    else if (!SKIPPED_FOLDERS.has(entry.name)) found.push(...listFiles(join(folder, entry.name), entry.path));
  }
  return found;
}
