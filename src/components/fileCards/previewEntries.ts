/** The files that a preview pages through, and the steps between them. */
import { encodePathParam } from './filePathParam';

export type AttachmentEntry = {
  kind: 'attachment';
  name: string;
  /** Set for a file that the server stores. */
  fileId?: string;
  /** Refers to the file's URL, which `previewGroups` keeps. */
  sourceKey?: string;
  group?: string;
};

export type SessionFileEntry = {
  kind: 'session';
  sessionId: string;
  encodedPath: string;
  name?: string;
  /** The file was chosen from the staged changes. */
  isStaged?: boolean;
  group?: string;
};

export type PreviewEntry = AttachmentEntry | SessionFileEntry;

export type PreviewPagerState = { index: number; count: number; canPrev: boolean; canNext: boolean };

/** Entries of the same file have the same key. */
export function previewEntryKey(entry: PreviewEntry): string {
  if (entry.kind === 'session') return JSON.stringify([entry.kind, entry.sessionId, entry.encodedPath]);
  const { fileId, sourceKey, name } = entry;
  return JSON.stringify(fileId ? ['file', fileId] : sourceKey ? ['address', sourceKey] : ['name', name]);
}

export function sessionGroupEntries(sessionId: string, paths: readonly string[]): SessionFileEntry[] {
  return paths.map((path) => ({ kind: 'session', sessionId, encodedPath: encodePathParam(path) }));
}

/** Null if the file is not among the entries. */
export function previewPagerState(
  entries: readonly PreviewEntry[] | undefined,
  key: string,
): PreviewPagerState | null {
  const index = entries?.findIndex((entry) => previewEntryKey(entry) === key) ?? -1;
  if (!entries || index < 0) return null;
  return { index, count: entries.length, canPrev: index > 0, canNext: index < entries.length - 1 };
}

export function previewGroupStep(
  entries: readonly PreviewEntry[] | undefined,
  key: string,
  step: -1 | 1,
): PreviewEntry | undefined {
  const at = previewPagerState(entries, key);
  return at ? entries?.[at.index + step] : undefined;
}
