/** What a preview is told by a short key: the files through which it pages, and the addresses of attachments. */
import { encodePathParam } from '@/components/tools/filePathParam';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { randomUUID } from '@/utils/randomUUID';

export type PreviewEntry =
  | { kind: 'attachment'; name: string; fileId?: string; sourceKey?: string; group?: string }
  | { kind: 'session'; sessionId: string; encodedPath: string; name?: string; group?: string };

const groups = new Map<string, readonly PreviewEntry[]>();
const sourceKeys = new Map<string, string>();
const sourceUrls = new Map<string, string>();

// An address opens its file to whoever has it: the next account must not find those of this one.
onFileCacheScopeInvalidation(() => {
  for (const held of [groups, sourceKeys, sourceUrls]) held.clear();
});

export function registerPreviewGroup(entries: readonly PreviewEntry[]): string {
  const id = randomUUID();
  groups.set(id, entries);
  return id;
}

export function registerSessionPathGroup(sessionId: string, paths: readonly string[]): string {
  return registerPreviewGroup(
    paths.map((path) => ({ kind: 'session', sessionId, encodedPath: encodePathParam(path) })),
  );
}

export function previewGroup(id: string | undefined): readonly PreviewEntry[] | undefined {
  return id === undefined ? undefined : groups.get(id);
}

export function attachmentGroupEntries(
  cards: readonly { name: string; fileId?: string; url?: string }[],
): PreviewEntry[] {
  return cards.map(({ name, fileId, url }) => ({
    kind: 'attachment',
    name,
    fileId,
    sourceKey: fileId || !url ? undefined : stableAttachmentSourceKey(url),
  }));
}

/** The same for the same address, so that a preview finds its own place in a group. */
export function stableAttachmentSourceKey(url: string): string {
  const key = sourceKeys.get(url) ?? randomUUID();
  sourceKeys.set(url, key);
  sourceUrls.set(key, url);
  return key;
}

export function groupAttachmentUrl(sourceKey: string): string | undefined {
  return sourceUrls.get(sourceKey);
}
