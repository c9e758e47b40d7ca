/**
 * Reads the line that says what a team has left of a quota that it shares. The service that writes it words it in the
 * reader's language: segments between middle dots, such as "Team · 62% this week · 5h 80% · back 7/26 10:00".
 */
import { t } from '@/text';

export const QUOTA_RED = '#FF3B30';
export const QUOTA_ORANGE = '#FF9500';
/** Nothing to worry about. */
export const QUOTA_GREY = '#8E8E93';

const RED_PERCENT = 10;
const ORANGE_PERCENT = 30;

const TEAM = /^(?:团队|團隊|チーム|팀|Team|Équipe|Equipo|Equipe|Команда)\s+/;
const SUBSCRIPTION_LABELS = new Set([
  '团队订阅',
  '團隊訂閱',
  'チームサブスクリプション',
  '팀 구독',
  'Team subscription',
  'Team-Abo',
  "Abonnement d'équipe",
  'Suscripción de equipo',
  'Assinatura da equipe',
  'Abbonamento del team',
  'Командная подписка',
]);
const STALE = /延迟|延遲|遅延|지연|\bold\b|\balt\b|vieilles|retraso|atraso|vecchi|устарел/i;
const WEEK = /本周|本週|每周|每週|今週|^週|이번 주|주간|\bweek\b|Woche|semaine|semana|settimana|неделя/i;
const FIVE_HOURS = /5\s*(?:小时|小時|時間|시간|h(?![a-z\d_])|Std|ч(?=[\s\w]))/i;
const PERCENT = /(\d+(?:\.\d+)?)\s*%/;
const DATE_TIME = /(\d{1,2})\/(\d{1,2})\s+(\d{1,2}):(\d{2})/;

export type PoolQuotaReading = {
  text: string;
  color: string;
  /** What the text leaves out. */
  detailText: string;
  exhausted: boolean;
};

/** Null for a line that tells no figure. */
export function tenantPoolQuota(
  line: string | null | undefined,
  now: number = Date.now(),
): PoolQuotaReading | null {
  const segments = segmentsOf(line ?? '');
  const shares = segments.flatMap((segment) => shareOf(segment) ?? []);
  const stale = segments.find((segment) => STALE.test(segment) && !PERCENT.test(segment));
  if (shares.length === 0) {
    if (!stale) return null;
    return { text: stale, color: QUOTA_ORANGE, detailText: segments.join(' · '), exhausted: false };
  }

  const find = (words: RegExp) =>
    segments.find((segment) => words.test(segment) && shareOf(segment) !== null);
  const weekly = find(WEEK);
  const ofWeek = weekly === undefined ? null : shareOf(weekly);
  const ofFiveHours = shareOf(find(FIVE_HOURS) ?? '');
  const left = ofWeek ?? Math.min(...shares);
  const detailText = segments.filter((segment) => segment !== weekly).join(' · ');
  if (left <= 0 || (ofFiveHours ?? 1) <= 0) {
    const time = restoreTime(segments, new Date(now));
    const text = time ? t('quota.tenantExhaustedAt', { time }) : t('quota.tenantExhausted');
    return { text, color: QUOTA_RED, detailText, exhausted: true };
  }
  const isLow = stale !== undefined || left <= ORANGE_PERCENT || (ofFiveHours ?? 100) <= RED_PERCENT;
  const text =
    ofWeek === null
      ? t('quota.teamRemaining', { value: left })
      : t('quota.teamWeeklyRemaining', { value: ofWeek });
  return {
    text: stale ? text + t('quota.staleSuffix') : text,
    color: left <= RED_PERCENT ? QUOTA_RED : isLow ? QUOTA_ORANGE : QUOTA_GREY,
    detailText,
    exhausted: false,
  };
}

/** Who provides a group of models. Its title may go on with details, and with what is left in brackets. */
export function tenantProviderName(groupTitle: string | null | undefined): string | null {
  const title = groupTitle?.trim() ?? '';
  const [, name, details = ''] = /^(.*\S)\s*[(（]([^()（）]*)[)）]$/.exec(title) ?? [];
  const isQuota = PERCENT.test(details) || STALE.test(details) || SUBSCRIPTION_LABELS.has(details.trim());
  return ((name && isQuota ? name : title).split(' · ')[0] ?? '').trim() || null;
}

function segmentsOf(line: string): string[] {
  return line
    .trim()
    .replace(TEAM, '')
    .split('·')
    .map((segment) => segment.trim())
    .filter((segment) => segment && !SUBSCRIPTION_LABELS.has(segment));
}

/** In percent. A segment with a date tells when something comes back, not how much is there. */
function shareOf(segment: string): number | null {
  const [, share] = DATE_TIME.test(segment) ? [] : (PERCENT.exec(segment) ?? []);
  return share === undefined ? null : Math.min(100, Math.round(Number(share)));
}

function restoreTime(segments: readonly string[], today: Date): string | null {
  for (const segment of segments) {
    const [, month, day, hour = '', minute = ''] = DATE_TIME.exec(segment) ?? [];
    if (month === undefined) continue;
    const clock = `${hour.padStart(2, '0')}:${minute}`;
    const isToday = Number(month) === today.getMonth() + 1 && Number(day) === today.getDate();
    return isToday ? clock : `${Number(month)}/${Number(day)} ${clock}`;
  }
  return null;
}
