/** What telemetry learns of updates that did not arrive or did not apply. */
import type { ClientEventReport } from '@/track/clientEvents';
import { isJsonObject } from '@/utils/json';

export type OtaStage = 'check' | 'fetch';

const ID_MAX_LENGTH = 36;
/** The service had an update to offer and none to download. */
export const NOT_STAGED = 'not_staged';

export async function reportOtaEvent(event: ClientEventReport): Promise<void> {
  try {
    // Loaded on use and inside the `try`, so a failed import is swallowed just like a throwing
    // `trackEvent`. Callers rely on that when they don't await the promise.
    const { trackEvent } = await import('@/track/tracking');
    trackEvent(event);
  } catch {
    // Updates go on without telemetry.
  }
}

export function otaFetchFailedEvent(failure: {
  stage: OtaStage;
  error: unknown;
  ms: number;
  updateId: string | null;
  runningId: string | null;
}): ClientEventReport {
  const { stage, error, ms, updateId, runningId } = failure;
  // A clock set back during the request would give a negative duration, hence the floor of 0.
  // `NOT_STAGED` is compared first, because `otaErrorKind` would turn it into `unknown`.
  return {
    name: 'ota.fetch_failed',
    ok: false,
    ms: Math.max(0, Math.round(ms)),
    error: error === NOT_STAGED ? NOT_STAGED : otaErrorKind(error),
    props: { stage, updateId: eventId(updateId) ?? 'none', running: eventId(runningId) ?? 'embedded' },
  };
}

export function otaApplyMismatchEvent(ids: {
  expectedId: string | null;
  runningId: string | null;
}): ClientEventReport {
  return {
    name: 'ota.apply_mismatch',
    ok: false,
    error: 'not_applied',
    props: {
      updateId: eventId(ids.expectedId) ?? 'none',
      running: eventId(ids.runningId) ?? 'embedded',
    },
  };
}

/**
 * The order decides, since the first match wins: "Socket closed with 503" is `network`, not
 * `http`. The word boundaries keep the 503 inside "15030" from passing as a status.
 */
const ERROR_KINDS: readonly (readonly [kind: string, pattern: RegExp])[] = [
  ['timeout', /timed?\s*out/i],
  ['network', /network|offline|internet|unreachable|connection|socket|host/i],
  ['http', /\b[45]\d\d\b/],
  ['storage', /space|disk|storage/i],
];

/** A short word, since messages can hold paths and addresses. */
export function otaErrorKind(error: unknown): string {
  const { code, message } = isJsonObject(error) ? error : {};
  // Only capitals, digits and underscores, 2 to 64 characters long, pass as a code. Something like
  // `lower` is ignored and the message is examined instead.
  if (typeof code === 'string' && /^[A-Z][A-Z0-9_]{1,63}$/.test(code)) return code;
  const text = typeof error === 'string' ? error : typeof message === 'string' ? message : '';
  return ERROR_KINDS.find(([, pattern]) => pattern.test(text))?.[0] ?? 'unknown';
}

/**
 * An empty id gives null as well, so callers fall back to `none` or `embedded`.
 */
function eventId(id: string | null): string | null {
  return id ? id.toLowerCase().slice(0, ID_MAX_LENGTH) : null;
}
