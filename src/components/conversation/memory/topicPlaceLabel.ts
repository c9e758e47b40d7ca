import { type MemoryTopic, topicGroupLabel } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';

/** Describes where a page belongs in the memory. */
export function topicPlaceLabel({ group, scope }: Pick<MemoryTopic, 'group' | 'scope'>): string {
  return `${topicGroupLabel(group)}${scope === 'global' ? t('i18nWobba.sharedMemorySuffix') : ''}`;
}
