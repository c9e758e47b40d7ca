/** The colours of states in agent-made interface. They are the same in every theme. */
import type { IconName } from '@/components/ui/icons/Icon';
import { formatColor, parseColor, withAlpha } from '@/theme/colorMath';

export const TONE_COLORS: ReadonlyMap<string, string> = new Map([
  ['info', '#4F7DF3'],
  ['success', '#27AE60'],
  ['warning', '#F2994A'],
  ['danger', '#EB5757'],
  ['neutral', '#828282'],
]);

const TONE_ICONS: ReadonlyMap<string, IconName> = new Map<string, IconName>([
  ['success', 'checkmark-circle'],
  ['warning', 'warning'],
  ['danger', 'alert-circle'],
]);

export function toneColor(tone: unknown, fallback: string): string {
  return (typeof tone === 'string' && TONE_COLORS.get(tone)) || fallback;
}

/** The icon of a notice. */
export function toneIcon(tone: unknown): IconName {
  return (typeof tone === 'string' && TONE_ICONS.get(tone)) || 'information-circle';
}

/** The colour with transparency. `alpha` ranges from 0 to 0xff. */
export function tintOf(color: string, alpha: number): string {
  const channels = parseColor(color);
  return channels ? formatColor(withAlpha(channels, alpha / 0xff)) : 'transparent';
}
