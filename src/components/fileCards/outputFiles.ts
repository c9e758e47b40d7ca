/** The files that agents and their tools make or name. */
import type { SessionArtifact } from '@/sync/store/types';
import { t } from '@/text';
import { resolveAbsolutePath } from '@/utils/paths';

export type OutputFile = {
  id: string;
  /**
   * `code` is for extensions in the `codeFile` row below; images, archives and unknown types are
   * all `artifact`.
   */
  kind: 'code' | 'artifact';
  /** The path as it is shown. */
  path: string;
  title: string;
  /** Its type, in the current language. */
  detail: string;
  absolutePath: string;
  source: 'artifact';
  sourceSessionId: string;
};

/** Begins with the root, a drive or a network share. */
const ABSOLUTE_PATH = /^(?:\/|[A-Za-z]:[\\/]|\\\\)/;

/**
 * Each name is also the last part of a text key in `typeOfFile`. Extensions are lower case with
 * single spaces between them; one listed in two rows would get the later row's kind.
 */
const KINDS = [
  [
    'codeFile',
    'ts tsx js jsx mjs cjs rs py go java kt swift c cc cpp cxx h hpp cs rb php sh bash zsh sql css scss less xml json yaml yml toml',
  ],
  ['imageFile', 'png jpg jpeg webp gif svg'],
  ['videoFile', 'mp4 mov webm'],
  ['audioFile', 'mp3 wav ogg'],
  ['documentFile', 'pdf doc docx'],
  ['spreadsheetFile', 'xls xlsx'],
  ['presentationFile', 'ppt pptx'],
  ['archiveFile', 'zip'],
] as const;

/**
 * A Map finds nothing for an extension such as `constructor`, where a plain object would return an
 * inherited property.
 */
const KIND_BY_EXTENSION = new Map<string, (typeof KINDS)[number][0]>(
  KINDS.flatMap(([kind, extensions]) => extensions.split(' ').map((extension) => [extension, kind] as const)),
);

export function outputFilesFromArtifacts(artifacts: readonly SessionArtifact[]): OutputFile[] {
  // Sorting works in place, so it is done on a copy and leaves the caller's array as it was.
  return [...artifacts]
    .sort(compareArtifactsNewestFirst)
    .filter(({ kind, status }) => kind === 'file' && status === 'available')
    .map(outputFileOf);
}

/**
 * Equal change times are decided by the later update, then by id, which keeps the order
 * independent of the input's. A `modifiedAtMs` of 0 counts as a time; just null or undefined falls
 * back.
 */
export function compareArtifactsNewestFirst(a: SessionArtifact, b: SessionArtifact): number {
  const changedAt = ({ modifiedAtMs, updatedAtMs }: SessionArtifact) => modifiedAtMs ?? updatedAtMs;
  return changedAt(b) - changedAt(a) || b.updatedAtMs - a.updatedAtMs || a.id.localeCompare(b.id);
}

function outputFileOf({ id, sessionId, displayPath, canonicalPath }: SessionArtifact): OutputFile {
  const path = displayPath || canonicalPath;
  // Splits at both kinds of separator. `out/` ends in an empty part, so the whole path becomes the
  // title.
  const title = path.split(/[\\/]/).at(-1) || path;
  // Takes what follows the last dot: `a.tar.gz` gives `gz`, while `Makefile` and a name ending in
  // a dot give an empty string.
  const extension = /\.([^.]*)$/.exec(title)?.[1] ?? '';
  return {
    id,
    kind: KIND_BY_EXTENSION.get(extension.toLowerCase()) === 'codeFile' ? 'code' : 'artifact',
    path,
    title,
    detail: typeOfFile(extension),
    absolutePath: canonicalPath,
    source: 'artifact',
    sourceSessionId: sessionId,
  };
}

function typeOfFile(extension: string): string {
  if (!extension) return t('i18nOther.file');
  const kind = KIND_BY_EXTENSION.get(extension.toLowerCase()) ?? 'genericFile';
  return kind === 'archiveFile'
    ? t('i18nOther.archiveFile')
    : t(`i18nOther.${kind}`, { ext: extension.toUpperCase() });
}

/** The absolute form of a path as an agent wrote it; null for a relative one while the workspace is unknown. */
export function resolveOutputFilePath(
  path: string,
  workspacePath?: string | null,
  homeDir?: string | null,
): string | null {
  if (ABSOLUTE_PATH.test(path)) return path;
  if (homeDir && /^~[\\/]/.test(path)) return resolveAbsolutePath(path, homeDir);
  if (!workspacePath) return null;
  // Drops the separators at the workspace's end and one leading `./`, so `/w/` and `./b` give
  // `/w/b`.
  return `${workspacePath.replace(/[\\/]+$/, '')}/${path.replace(/^\.[\\/]/, '')}`;
}
