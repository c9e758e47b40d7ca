/** The log of the agents' model calls. Current usage is counted; the year before the machine was new is made up. */
import { createHash } from 'node:crypto';
import type { RecordStore } from '../contract';
import type { Clock } from './clock';

export type Tokens = { input: number; output: number; cacheRead: number; cacheCreation: number };

/** The usage of one model by one conversation on one day. */
export type UsageEntry = Tokens & { date: string; sessionId: string; modelId: string; calls: number };

const PERIOD_DAYS = { today: 1, '7days': 7, '30days': 30 };
export type Period = keyof typeof PERIOD_DAYS;

const PAST_DAYS = 365;
const PAST_MODELS = ['stand-in-managed', 'sub-claude:stand-in', 'stand-in-thinking', 'stand-in'];

const SINCE_KEY = 'machine/usage-since';
const ENTRY_PREFIX = 'machine/usage/';

export class UsageLog {
  readonly #past: UsageEntry[];
  onAdd?: (modelId: string) => void;

  constructor(
    private readonly store: RecordStore,
    private readonly clock: Clock,
    hasPast: boolean,
  ) {
    if (!store.get(SINCE_KEY)) store.set(SINCE_KEY, clock.now());
    this.#past = hasPast ? pastBefore(new Date(store.get<number>(SINCE_KEY) ?? clock.now())) : [];
  }

  /** Adds one call to the log. */
  add(sessionId: string, modelId: string, tokens: Tokens): void {
    const date = dateKey(new Date(this.clock.now()));
    const key = `${ENTRY_PREFIX}${date}/${sessionId}/${modelId}`;
    const known = this.store.get<UsageEntry>(key);
    this.store.set(key, {
      date,
      sessionId,
      modelId,
      calls: (known?.calls ?? 0) + 1,
      ...sumTokens(known ? [known, tokens] : [tokens]),
    });
    this.onAdd?.(modelId);
  }

  entries(): UsageEntry[] {
    return [...this.#past, ...this.store.entries<UsageEntry>(ENTRY_PREFIX).map(([, entry]) => entry)];
  }

  isWithin(period: Period, { date }: UsageEntry): boolean {
    return date >= dateKey(daysBefore(new Date(this.clock.now()), PERIOD_DAYS[period] - 1));
  }
}

export function sumTokens(rows: Tokens[]): Tokens {
  const sum = (name: keyof Tokens) => rows.reduce((total, row) => total + row[name], 0);
  return {
    input: sum('input'),
    output: sum('output'),
    cacheRead: sum('cacheRead'),
    cacheCreation: sum('cacheCreation'),
  };
}

/**
 * Computed from the date alone, so that it needs no records: usage grows over the year, and drops on weekends and
 * holidays.
 */
function pastBefore(since: Date): UsageEntry[] {
  return Array.from({ length: PAST_DAYS }, (_, index) => index + 1).flatMap((daysAgo) => {
    const day = daysBefore(since, daysAgo);
    const isWeekend = day.getDay() % 6 === 0;
    const isHoliday = (daysAgo > 128 && daysAgo < 145) || (daysAgo > 301 && daysAgo < 309);
    if (isHoliday || chance(daysAgo, 'off') < (isWeekend ? 0.7 : 0.07)) return [];
    const conversations = isWeekend ? 1 : 1 + Math.floor(chance(daysAgo, 'conversations') * 3);
    return Array.from({ length: conversations }, (_, index) => {
      const growth = 1.2 - daysAgo / PAST_DAYS;
      const calls = Math.ceil(growth * 90 * chance(daysAgo, `calls ${index}`) ** 2) + 3;
      const modelId = PAST_MODELS[Math.floor(chance(daysAgo, `model ${index}`) ** 2 * PAST_MODELS.length)];
      return {
        date: dateKey(day),
        // Most conversations last for some days.
        sessionId: digest(`${Math.floor(daysAgo / 3)} ${index}`).slice(0, 32),
        modelId: modelId ?? 'stand-in',
        calls,
        input: Math.round(calls * (900 + 1400 * chance(daysAgo, `input ${index}`))),
        output: Math.round(calls * (400 + 700 * chance(daysAgo, `output ${index}`))),
        cacheRead: Math.round(calls * (14_000 + 30_000 * chance(daysAgo, `read ${index}`))),
        cacheCreation: Math.round(calls * (1500 + 2500 * chance(daysAgo, `write ${index}`))),
      };
    });
  });
}

/** A number from 0 up to 1 that depends only on the day and the question. */
function chance(daysAgo: number, question: string): number {
  return Number.parseInt(digest(`${daysAgo} ${question}`).slice(0, 8), 16) / 2 ** 32;
}

const digest = (text: string) => createHash('sha256').update(text).digest('hex');

const daysBefore = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() - days);

/** The date in this computer's time zone. */
function dateKey(date: Date): string {
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}
