/** Requests a page again if the transcript changed while the machine was reading it. */
import { errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';

const PAGE_RACE_ATTEMPTS = 3;
const PAGE_RACE_PAUSE_MS = 150;

/** The errors with which machines report such a race. */
const PAGE_RACE_TEXTS = [
  'PLAN_REVISION_CHANGED: independent SQL writer',
  'PLAN_REVISION_CHANGED: continuation changed during read',
  'PLAN_REVISION_CHANGED: profile/lineage changed during read',
  'revision changed; retry newest page',
];

export type PageRaceRetryOptions = {
  attempts?: number;
  /** The pause after an attempt. Attempts are counted from 0. */
  delayMs?: (attempt: number) => number;
  sleep?: (ms: number) => Promise<void>;
};

export async function retryPageRace<T>(
  load: () => Promise<T>,
  {
    attempts = PAGE_RACE_ATTEMPTS,
    delayMs = (attempt) => PAGE_RACE_PAUSE_MS * (attempt + 1),
    sleep = pause,
  }: PageRaceRetryOptions = {},
): Promise<T> {
  for (let attempt = 0; ; attempt++) {
    try {
      return await load();
    } catch (error) {
      if (attempt + 1 >= attempts || !isRetryablePageRace(error)) throw error;
    }
    await sleep(delayMs(attempt));
  }
}

export function isRetryablePageRace(error: unknown): boolean {
  const text = errorText(error);
  return PAGE_RACE_TEXTS.some((race) => text.includes(race));
}
