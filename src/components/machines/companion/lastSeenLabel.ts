import { t } from '@/text';
import { clockTime, pad2 } from '@/utils/clockTime';

/** Month and day, then the time, such as "3-07 09:05". */
export function lastSeenLabel(lastSeenAt: number | null): string {
  if (!lastSeenAt) return t('i18nSettings.never');
  const seen = new Date(lastSeenAt);
  return `${seen.getMonth() + 1}-${pad2(seen.getDate())} ${clockTime(seen)}`;
}
