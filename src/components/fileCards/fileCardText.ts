/** The texts on a file's card. */
import { shownFileName } from '@/sync/attachments/fileNames';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';

const KINDS = [
  ['i18nWobba.document', ['pdf', 'doc', 'docx', 'md']],
  ['i18nWobba.plainText', ['txt']],
  ['i18nWobba.spreadsheet', ['xls', 'xlsx', 'csv']],
  ['i18nWobba.presentation', ['ppt', 'pptx']],
  ['i18nWobba.image', ['png', 'jpg', 'jpeg', 'webp', 'gif']],
  ['i18nWobba.video', ['mp4', 'mov', 'webm']],
  ['i18nWobba.audio', ['mp3', 'wav']],
] as const;

const KIND_BY_EXTENSION = new Map<string, (typeof KINDS)[number][0]>(
  KINDS.flatMap(([kind, extensions]) => extensions.map((extension) => [extension, kind] as const)),
);

const UNITS = ['KB', 'MB', 'GB', 'TB'];

export function fileCardName(path: string): string {
  return shownFileName(path) || path;
}

/** For example "Document · PDF · 1.5 KB". */
export function fileCardSubtitle(name: string, bytes?: number | null): string {
  const extension = /\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? '';
  const kind = t(KIND_BY_EXTENSION.get(extension) ?? 'i18nWobba.file');
  return [kind, extension.toUpperCase(), formatFileSize(bytes)].filter(Boolean).join(' · ');
}

export function formatFileSize(bytes: number | null | undefined): string | null {
  if (typeof bytes !== 'number' || !Number.isFinite(bytes) || bytes < 0) return null;
  const power = UNITS.findLastIndex((_unit, index) => bytes >= 1024 ** (index + 1)) + 1;
  return power === 0
    ? `${Math.round(bytes)} B`
    : `${formatNumber(bytes / 1024 ** power, 1)} ${UNITS[power - 1]}`;
}
