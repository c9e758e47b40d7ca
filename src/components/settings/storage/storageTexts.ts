import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';

const KIB = 1024;
const MIB = 1024 * KIB;
const GIB = 1024 * MIB;

export function formatBinarySize(bytes: number): string {
  if (bytes >= GIB) return `${formatNumber(bytes / GIB, 1)} GiB`;
  if (bytes >= MIB) return `${formatNumber(bytes / MIB, 1)} MiB`;
  return `${Math.round(bytes / KIB)} KiB`;
}

/** Returns texts for a category, whose id is not meant for users. */
export function storageCategoryTexts(id: string): {
  title: string;
  description: string;
} {
  switch (id) {
    case 'runs':
      return { title: t('storage.categoryRuns'), description: t('storage.categoryRunsDescription') };
    case 'pluginLogs':
      return {
        title: t('storage.categoryPluginLogs'),
        description: t('storage.categoryPluginLogsDescription'),
      };
    case 'legacyTranscripts':
      return {
        title: t('storage.categoryLegacyTranscripts'),
        description: t('storage.categoryLegacyTranscriptsDescription'),
      };
    case 'legacyRuntimeStore':
      return {
        title: t('storage.categoryLegacyRuntimeStore'),
        description: t('storage.categoryLegacyRuntimeStoreDescription'),
      };
    default:
      return { title: t('storage.categoryOther'), description: t('storage.categoryOtherDescription') };
  }
}
