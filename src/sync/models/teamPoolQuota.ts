/**
 * Reads the line that says what a team has left of a quota that it shares. The service that writes it words it in the
 * reader's language: segments between middle dots, such as "Team · 62% this week · 5h 80% · back 7/26 10:00".
 */
import { t } from '@/text';
import { formatMoment, isToday } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';
import { QUOTA_GREY, QUOTA_ORANGE, QUOTA_RED } from './quotaTexts';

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
/** `\b` takes accented and Cyrillic letters for the end of a word. */
const wholeWord = (word: string) => String.raw`(?<![\p{L}\p{N}_])${word}(?![\p{L}\p{N}_])`;
const STALE = new RegExp(
  `延迟|延遲|遅延|지연|${wholeWord('old')}|${wholeWord('alt')}|vieilles|retraso|atraso|vecchi|устарел`,
  'iu',
);
const WEEK = new RegExp(
  `本周|本週|每周|每週|今週|^週|이번 주|주간|${wholeWord('week')}|Woche|semaine|semana|settimana|неделя`,
  'iu',
);
const FIVE_HOURS = /5\s*(?:小时|小時|時間|시간|h(?![a-z\d_])|Std|ч(?=[\s\w]))/i;
const PERCENT = /(\d+(?:\.\d+)?)\s*%/;
const DATE_TIME = /(\d{1,2})\/(\d{1,2})\s+(\d{1,2}):(\d{2})/;

export type PoolQuotaReading = {
  text: string;
  color: string;
  /** What the text leaves out. */
  detailText: string;
  /** The whole line. */
  allText: string;
  exhausted: boolean;
  /** Little is left for the next hours, whatever the week still holds. */
  fiveHourLow: boolean;
};

/** Null for a line without a figure. */
export function tenantPoolQuota(
  line: string | null | undefined,
  now: number = Date.now(),
): PoolQuotaReading | null {
  const segments = segmentsOf(line ?? '');
  const allText = segments.join(' · ');
  const shares = segments.flatMap((segment) => shareOf(segment) ?? []);
  const stale = segments.find((segment) => STALE.test(segment) && !PERCENT.test(segment));
  if (shares.length === 0) {
    if (!stale) return null;
    return {
      text: stale,
      color: QUOTA_ORANGE,
      detailText: allText,
      allText,
      exhausted: false,
      fiveHourLow: false,
    };
  }

  const find = (words: RegExp) =>
    segments.find((segment) => words.test(segment) && shareOf(segment) !== null);
  const weekly = find(WEEK);
  const ofWeek = weekly === undefined ? null : shareOf(weekly);
  const ofFiveHours = shareOf(find(FIVE_HOURS) ?? '');
  const left = ofWeek ?? Math.min(...shares);
  const fiveHourLow = ofFiveHours !== null && ofFiveHours <= RED_PERCENT;
  const detailText = segments.filter((segment) => segment !== weekly).join(' · ');
  if (left <= 0 || (ofFiveHours ?? 1) <= 0) {
    const time = restoreTime(segments, now);
    const text = time ? t('quota.tenantExhaustedAt', { time }) : t('quota.tenantExhausted');
    return { text, color: QUOTA_RED, detailText, allText, exhausted: true, fiveHourLow };
  }
  const isLow = stale !== undefined || left <= ORANGE_PERCENT || fiveHourLow;
  const text =
    ofWeek === null
      ? t('quota.teamRemaining', { value: left })
      : t('quota.teamWeeklyRemaining', { value: ofWeek });
  return {
    text: stale ? text + t('quota.staleSuffix') : text,
    color: left <= RED_PERCENT ? QUOTA_RED : isLow ? QUOTA_ORANGE : QUOTA_GREY,
    detailText,
    allText,
    exhausted: false,
    fiveHourLow,
  };
}

/** What is left may stand behind the title of a group of models, in brackets. */
export function splitPoolTitle(groupTitle: string): { title: string; details: string | null } {
  const whole = groupTitle.trim();
  const [, title, bracket = ''] = /^(.*\S)\s*[(（]([^()（）]*)[)）]$/s.exec(whole) ?? [];
  const details = bracket.trim();
  const isQuota = PERCENT.test(details) || STALE.test(details) || SUBSCRIPTION_LABELS.has(details);
  return title && isQuota ? { title, details } : { title: whole, details: null };
}

/** Who provides a group of models. Further details may follow the name. */
export function tenantProviderName(groupTitle: string | null | undefined): string | null {
  return (
    splitPoolTitle(groupTitle ?? '')
      .title.split(' · ')[0]
      ?.trim() || null
  );
}

/** The quota line of a group: from its title, or the one on which the lines of its models agree. */
export function poolDetails(groupTitle: string, summaries: Iterable<string | undefined>): string | null {
  const lines = distinctLines(summaries);
  return splitPoolTitle(groupTitle).details ?? (lines.length === 1 ? (lines[0] ?? null) : null);
}

export function hasPerModelQuota(summaries: Iterable<string | undefined>): boolean {
  return distinctLines(summaries).length > 1;
}

/** The line without the words that every team's line has. Null when nothing remains. */
export function cleanQuotaLine(line: string | null | undefined): string | null {
  return segmentsOf(line ?? '').join(' · ') || null;
}

function distinctLines(lines: Iterable<string | undefined>): string[] {
  return [...new Set([...lines].map((line) => line?.trim() ?? ''))].filter(Boolean);
}

function segmentsOf(line: string): string[] {
  const whole = line.trim();
  // In some languages that label itself begins with the word for a team.
  const startsWithLabel = SUBSCRIPTION_LABELS.has(whole.split('·')[0]?.trim() ?? '');
  return (startsWithLabel ? whole : whole.replace(TEAM, ''))
    .split('·')
    .map((segment) => segment.trim())
    .filter((segment) => segment && !SUBSCRIPTION_LABELS.has(segment));
}

/** In percent. A segment with a date says when something comes back, not how much is there. */
function shareOf(segment: string): number | null {
  const [, share] = DATE_TIME.test(segment) ? [] : (PERCENT.exec(segment) ?? []);
  return share === undefined ? null : Math.min(100, Math.round(Number(share)));
}

/** The line names no year, and the time is near. */
function restoreTime(segments: readonly string[], now: number): string | null {
  for (const segment of segments) {
    const [, month, ...rest] = (DATE_TIME.exec(segment) ?? []).map(Number);
    if (month === undefined) continue;
    const [day, hour, minute] = rest;
    const at = new Date(new Date(now).getFullYear(), month - 1, day, hour, minute).getTime();
    return isToday(at, now) ? clockTime(new Date(at)) : formatMoment(at, { now: at });
  }
  return null;
}
