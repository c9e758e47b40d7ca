import { t } from '@/text';

/** Month and day, then the time, such as "3-07 09:05". */
export function lastSeenLabel(lastSeenAt: number | null): string {
  if (!lastSeenAt) return t('i18nSettings.never');
  const seen = new Date(lastSeenAt);
  const [day, hours, minutes] = [seen.getDate(), seen.getHours(), seen.getMinutes()].map((part) =>
    String(part).padStart(2, '0'),
  );
  return `${seen.getMonth() + 1}-${day} ${hours}:${minutes}`;
}
