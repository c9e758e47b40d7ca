/** Reads the values in agent-made interface, leniently and everywhere in the same way. */
import { isJsonObject } from '@/utils/json';

export type UiOption = { label: string; value: unknown };

const DECIMAL = /^[-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?$/i;

/** The largest number has 309 digits, so longer texts aren't parsed. */
const NUMBER_MAX_CHARS = 400;

/** The precise digits of a 64-bit number. Further ones are rounding errors, as in 0.1 + 0.2. */
const SURE_DIGITS = 15;

const GROUPED = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });

/** Reads a number, or a text with a decimal one. Null, the empty text and false count as 0, and true as 1. */
export function finiteNumber(value: unknown): number | undefined {
  const number = numberOf(value);
  return Number.isFinite(number) ? number : undefined;
}

export function asNum(value: unknown, fallback = 0): number {
  return finiteNumber(value) ?? fallback;
}

function numberOf(value: unknown): number {
  if (typeof value === 'number') return value;
  if (value === null || typeof value === 'boolean') return Number(value);
  if (typeof value !== 'string' || value.length > NUMBER_MAX_CHARS) return Number.NaN;
  const text = value.trim();
  return text === '' || DECIMAL.test(text) ? Number(text) : Number.NaN;
}

/**
 * The text of a value within a template. A number that isn't finite becomes a dash, because its computation has failed.
 */
export function asText(value: unknown): string {
  if (Array.isArray(value)) return asStrArray(value).join(', ');
  return itemText(value);
}

export function asStrArray(value: unknown): string[] {
  return Array.isArray(value) ? value.map(itemText) : [];
}

/** Like `asText`, except that a list becomes JSON. */
export function itemText(value: unknown): string {
  if (value === undefined || value === null) return '';
  if (typeof value === 'object') return jsonText(value);
  if (typeof value !== 'number') return String(value);
  if (Number.isInteger(value)) return String(value);
  return Number.isFinite(value) ? String(Number(value.toPrecision(SURE_DIGITS))) : NO_NUMBER;
}

export const NO_NUMBER = '—';

function jsonText(value: object): string {
  try {
    return JSON.stringify(value) ?? '';
  } catch {
    // The value is nested too deep to be converted.
    return '';
  }
}

/** Formats a number with thousands separators and at most two decimals. */
export function displayNumber(value: number): string {
  if (!Number.isFinite(value)) return NO_NUMBER;
  // Adding 0 turns -0 into 0.
  return GROUPED.format(Number.isInteger(value) ? value : Math.round(value * 100) / 100 + 0);
}

/** Removes the rounding errors that steps such as 0.1 cause. */
export function withoutNoise(value: number): number {
  return Number(value.toFixed(6));
}

/** The number pad of a phone may have a comma instead of a point. */
const DECIMAL_SIGN = (0.5).toLocaleString().charAt(1);

/** The number in a field in which someone is typing. Null while there is none yet, as after a single minus sign. */
export function typedNumber(text: string): number | null {
  const digits = text.replace(DECIMAL_SIGN, '.').replace(/[^\d.-]/g, '');
  return digits === '' ? null : (finiteNumber(digits) ?? null);
}

export function asOptions(value: unknown): UiOption[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((item): UiOption | [] => {
    if (item === null || item === undefined) return [];
    if (!isJsonObject(item)) return { label: asText(item), value: item };
    return { label: asText(item.label ?? item.value), value: item.value ?? item.label };
  });
}
