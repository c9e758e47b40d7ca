/**
 * Keeps what is too long for the URL of a preview, which names it by a short key: the files through which it pages, and
 * the URLs of attachments.
 */

import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { randomUUID } from '@/utils/randomUUID';
import { resolveOutputFilePath } from './outputFiles';
import {
  type AttachmentEntry,
  type PreviewEntry,
  previewEntryKey,
  sessionGroupEntries,
} from './previewEntries';

const groups = new Map<string, readonly PreviewEntry[]>();
const sourceKeys = new Map<string, string>();
const sourceUrls = new Map<string, string>();

// Anyone can open a file with its URL: the next account must not find those of this one.
onFileCacheScopeInvalidation(() => {
  for (const map of [groups, sourceKeys, sourceUrls]) map.clear();
});

/** A file that is listed twice keeps only its first place: paging would go round in a circle there. */
export function registerPreviewGroup(entries: readonly PreviewEntry[]): string {
  const byKey = new Map<string, PreviewEntry>();
  for (const entry of entries) {
    const key = previewEntryKey(entry);
    if (!byKey.has(key)) byKey.set(key, entry);
  }
  const id = randomUUID();
  groups.set(id, [...byKey.values()]);
  return id;
}

/** Relative paths are resolved against the workspace, if it is known. */
export function registerSessionPathGroup(
  sessionId: string,
  paths: readonly string[],
  { workspacePath, homeDir }: { workspacePath?: string; homeDir?: string } = {},
): string {
  const resolved = paths.map((path) => resolveOutputFilePath(path, workspacePath, homeDir) ?? path);
  return registerPreviewGroup(sessionGroupEntries(sessionId, resolved));
}

export function previewGroup(id: string | undefined): readonly PreviewEntry[] | undefined {
  return id === undefined ? undefined : groups.get(id);
}

/** The file as a list of the app's knows it, at best the one from which it was opened. */
export function listedPreview(key: string, group: string | undefined): PreviewEntry | undefined {
  const lists = [previewGroup(group) ?? [], ...groups.values()];
  return lists.flat().find((entry) => previewEntryKey(entry) === key);
}

export function attachmentGroupEntries(
  cards: readonly { name: string; fileId?: string; url?: string }[],
): AttachmentEntry[] {
  return cards.map(({ name, fileId, url }) => ({
    kind: 'attachment',
    name,
    fileId,
    sourceKey: fileId || !url ? undefined : stableAttachmentSourceKey(url),
  }));
}

/** The same URL always gets the same key, so that a preview finds its own place in a group. */
export function stableAttachmentSourceKey(url: string): string {
  const key = sourceKeys.get(url) ?? randomUUID();
  sourceKeys.set(url, key);
  sourceUrls.set(key, url);
  return key;
}

export function groupAttachmentUrl(sourceKey: string): string | undefined {
  return sourceUrls.get(sourceKey);
}
