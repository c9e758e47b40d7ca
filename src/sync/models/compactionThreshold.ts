/** How full a model's context window gets before the conversation is summarised. People type it as a percentage. */

export const DEFAULT_COMPACTION_PERCENT = 40;
export const MIN_COMPACTION_PERCENT = 1;
export const MAX_COMPACTION_PERCENT = 60;

const ROUNDING_SLACK = 1e-6;

/** Without a fraction, the machine's own threshold applies. */
export type CompactionPercent = { ok: true; fraction?: number } | { ok: false };

export function parseCompactionPercent(text: string): CompactionPercent {
  const digits = text.trim().replace(/%$/, '').trim();
  if (digits === '') return { ok: true };
  const percent = Number(digits);
  const isInRange = percent >= MIN_COMPACTION_PERCENT && percent <= MAX_COMPACTION_PERCENT;
  if (!/^\d+(\.\d+)?$/.test(digits) || !isInRange) return { ok: false };
  return { ok: true, fraction: Math.round(shiftPoint(digits, 2)) / 10_000 };
}

/** Fills the field when a profile is edited. A fraction that nobody could have typed is shown as it is. */
export function compactionPercentText(fraction: number | null | undefined): string {
  if (!isPositive(fraction)) return '';
  return String(Math.round(shiftPoint(fraction, 4)) / 100);
}

/** Null while the window's size is not known. */
export function compactionTriggerTokens(
  windowTokens: number | null | undefined,
  fraction: number | null | undefined,
): number | null {
  if (!isPositive(windowTokens)) return null;
  const requested = isPositive(fraction) && fraction <= 1 ? fraction : DEFAULT_COMPACTION_PERCENT / 100;
  const tokens = windowTokens * Math.min(requested, MAX_COMPACTION_PERCENT / 100);
  // 57% of 100,000 comes out a hair below 57,000.
  return Math.floor(tokens + ROUNDING_SLACK);
}

/** Multiplies by a power of ten without an error: 1.005 × 100 would be 100.49999999999999, and round down. */
function shiftPoint(value: string | number, places: number): number {
  const [digits, exponent = '0'] = String(value).split('e');
  return Number(`${digits}e${Number(exponent) + places}`);
}

function isPositive(value: number | null | undefined): value is number {
  return typeof value === 'number' && Number.isFinite(value) && value > 0;
}
