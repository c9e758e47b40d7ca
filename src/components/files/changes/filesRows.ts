/** The rows of a conversation's files: what git sees as changed, or what a search has found. */
import { encodePathParam } from '@/components/fileCards/filePathParam';
import type { PreviewEntry } from '@/components/fileCards/previewEntries';
import { inFolder } from '@/files/stream/localFilePath';
import type { GitStatusFile, GitStatusFiles } from '@/sync/git/gitStatusFiles';
import type { FileSearchItem } from '@/sync/suggestionFile';
import { t } from '@/text';
import type { FolderEntry } from '../session/loadSessionFile';

export type ListedFile = GitStatusFile | FileSearchItem;

export type FileRow = {
  kind: 'file';
  key: string;
  file: ListedFile;
  subtitle?: string;
  /** The preview pages through these. */
  section: readonly ListedFile[];
  isFirst: boolean;
  isLast: boolean;
};

type Section = 'staged' | 'unstaged' | 'found';

export type FilesRow = FileRow | { kind: 'heading'; key: string; section: Section; text: string };

export function changesRows({ stagedFiles, unstagedFiles }: GitStatusFiles): FilesRow[] {
  const count = (files: readonly GitStatusFile[]) => ({ count: files.length });
  return [
    ...sectionRows('staged', t('files.stagedChanges', count(stagedFiles)), stagedFiles),
    ...sectionRows('unstaged', t('files.unstagedChanges', count(unstagedFiles)), unstagedFiles),
  ];
}

/** Without a query, the results are the first files of the folder, which need no heading. */
export function searchRows(results: readonly FileSearchItem[], query: string): FilesRow[] {
  const rows = sectionRows('found', t('files.searchResults', { count: results.length }), results);
  return query ? rows : rows.slice(1);
}

/** The content of a folder. It needs no heading, since the page names the folder already. */
export function folderRows(folder: string, entries: readonly FolderEntry[]): FilesRow[] {
  const files = entries.map(({ name, type }): FileSearchItem => {
    const isInner = type === 'directory';
    const fileName = isInner ? `${name}/` : name;
    return {
      fileName,
      filePath: folder,
      fullPath: inFolder(folder, fileName),
      fileType: isInner ? 'folder' : 'file',
    };
  });
  return sectionRows('found', '', files)
    .slice(1)
    .map((row) => ({ ...row, subtitle: undefined }));
}

function sectionRows(id: Section, text: string, section: readonly ListedFile[]): FilesRow[] {
  if (section.length === 0) return [];
  const last = section.length - 1;
  const rows = section.map(
    (file, index): FilesRow => ({
      kind: 'file',
      key: `${id}:${file.fullPath}`,
      file,
      subtitle: fileSubtitle(file),
      section,
      isFirst: index === 0,
      isLast: index === last,
    }),
  );
  return [{ kind: 'heading', key: id, section: id, text }, ...rows];
}

/** For example "src/theme • +3 -1". */
function fileSubtitle(file: ListedFile): string {
  const folder = file.filePath || t('files.projectRoot');
  if ('fileType' in file) return folder;
  const { linesAdded, linesRemoved } = file;
  const counts = [linesAdded > 0 && `+${linesAdded}`, linesRemoved > 0 && `-${linesRemoved}`].filter(Boolean);
  return counts.length > 0 ? `${folder} • ${counts.join(' ')}` : folder;
}

export function isFolder(file: ListedFile): boolean {
  return 'fileType' in file && file.fileType === 'folder';
}

/** The files through which the preview of one of them pages. */
export function sectionEntries(sessionId: string, section: readonly ListedFile[]): PreviewEntry[] {
  return section
    .filter((file) => !isFolder(file))
    .map((file) => ({
      kind: 'session',
      sessionId,
      encodedPath: encodePathParam(file.fullPath),
      name: file.fileName,
      isStaged: 'isStaged' in file && file.isStaged,
    }));
}
