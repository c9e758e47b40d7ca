/** The files that an agent has made in a conversation: a preview that was opened without a group pages through them. */
import { decodeFilePath } from '@/components/fileCards/filePathParam';
import { outputFilesFromArtifacts } from '@/components/fileCards/outputFiles';
import {
  type PreviewEntry,
  previewEntryKey,
  sessionGroupEntries,
} from '@/components/fileCards/previewEntries';
import type { SessionArtifact } from '@/sync/store/types';

export type OutputFilesGroup = {
  entries: readonly PreviewEntry[];
  /** The key of each file, by every path under which it is known. */
  keys: ReadonlyMap<string, string>;
};

export function outputFilesGroup(sessionId: string, artifacts: readonly SessionArtifact[]): OutputFilesGroup {
  const files = outputFilesFromArtifacts(artifacts);
  const entries = sessionGroupEntries(
    sessionId,
    files.map(({ absolutePath, path }) => absolutePath || path),
  );
  const keys = new Map<string, string>();
  for (const [index, entry] of entries.entries()) {
    for (const path of [files[index]?.path, files[index]?.absolutePath]) {
      if (path) keys.set(path, previewEntryKey(entry));
    }
  }
  return { entries, keys };
}

/** The file's key in the group, also when it was opened by another of its paths. */
export function currentPreviewKey(entry: PreviewEntry, group: OutputFilesGroup | null): string {
  const key = previewEntryKey(entry);
  if (!group || entry.kind !== 'session') return key;
  if (group.entries.some((other) => previewEntryKey(other) === key)) return key;
  try {
    return group.keys.get(decodeFilePath(entry.encodedPath)) ?? key;
  } catch {
    return key;
  }
}
