import { t } from '@/text';

/** @param length in whole seconds */
export function formatDuration(length: number): string {
  return t('i18nLive.duration', { minutes: Math.floor(length / 60), seconds: length % 60 });
}
