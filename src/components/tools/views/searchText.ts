/** Formats the input and result of search and fetch calls. */
import { formatNumber } from '@/text/formatNumber';
import { textIn } from '../toolRule';

export const SEARCH_PREVIEW_CHARS = 1200;
export const FETCH_PREVIEW_CHARS = 800;

/** The value as a chip shows it, or null if there is nothing to show. */
export function compactValue(value: unknown): string | null {
  return typeof value === 'number' || typeof value === 'boolean' ? String(value) : textIn(value);
}

/** Thousands of characters, with one decimal. */
export function expandCount(text: string): string {
  return formatNumber(Math.round(text.length / 100) / 10, 1);
}

export function countFilledLines(text: string): number {
  return text.split('\n').filter(Boolean).length;
}
