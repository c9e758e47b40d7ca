import { ui } from '@/theme/sizeTokens';
import { styleValue } from '../styleValue';

/** The type styles of a dialog's texts. */
export const MODAL_TYPOGRAPHY = {
  title: ui.type.title,
  body: ui.type.bodySmall,
  label: ui.type.label,
  button: ui.type.label,
} as const;

const LARGEST_SHARE = 0.9;

/**
 * Returns the greatest height of a card: what its style asks for in units or per cent, but at most nine
 * tenths of what is available.
 */
export function modalCardMaxHeight(requested: unknown, available: number): number {
  const cap = Math.floor(available * LARGEST_SHARE);
  if (typeof requested === 'number') return Math.min(requested, cap);
  const percent = typeof requested === 'string' && /^(\d+(?:\.\d+)?)%$/.exec(requested.trim());
  return percent ? Math.min(Math.floor((available * Number(percent[1])) / 100), cap) : cap;
}

export function maxHeightIn(style: unknown): unknown {
  return styleValue(style, 'maxHeight');
}
