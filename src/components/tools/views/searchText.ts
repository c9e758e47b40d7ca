/** How search and fetch calls put their input and result into words. */
import { formatNumber } from '@/text/formatNumber';
import { textIn } from '../toolRule';

export const SEARCH_PREVIEW_CHARS = 1200;
export const FETCH_PREVIEW_CHARS = 800;

/** The value as a chip shows it; null for one that says nothing there. */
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
