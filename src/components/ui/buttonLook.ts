import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';

export type ButtonVariant = 'primary' | 'secondary' | 'ghost' | 'destructive';
export type ButtonSize = 'compact' | 'default' | 'large';

/** Longer labels may wrap, and fully round ends would cut off their corners. */
const MAX_ROUND_LABEL_CHARS = 32;

const SIZES = {
  compact: { height: ui.control.compact, padding: ui.space[3], label: ui.type.label },
  default: { height: ui.control.default, padding: ui.space[4], label: ui.type.bodySmall },
  large: { height: ui.control.large, padding: ui.space[5], label: ui.type.body },
};

export function buttonLook(
  colors: ThemeColors,
  variant: ButtonVariant,
): { background: string; label: string; border: string } {
  switch (variant) {
    case 'primary':
      return { background: colors.accent.base, label: colors.accent.on, border: 'transparent' };
    case 'secondary':
      return { background: colors.surfaceRipple, label: colors.text, border: colors.overlay.glassBorder };
    case 'destructive':
      return { background: colors.warningCritical, label: '#FFFFFF', border: 'transparent' };
    case 'ghost':
      return { background: 'transparent', label: colors.text, border: 'transparent' };
  }
}

export function isLongLabel(label: unknown): boolean {
  return typeof label === 'string' && label.length > MAX_ROUND_LABEL_CHARS;
}

export function buttonBox(size: ButtonSize, { iconOnly = false, longLabel = false } = {}) {
  const { height, padding } = SIZES[size];
  return {
    minHeight: height,
    borderRadius: longLabel ? ui.radius.control : ui.radius.pill,
    ...(iconOnly ? { width: height, paddingHorizontal: 0 } : { paddingHorizontal: padding }),
  };
}

export function buttonHeight(size: ButtonSize): number {
  return SIZES[size].height;
}

export function buttonLabelType(size: ButtonSize) {
  return SIZES[size].label;
}

/** Returns the distance from a button's edge to its label, to align other text with it. */
export function buttonTextInset(size: ButtonSize = 'default'): number {
  return SIZES[size].padding + ui.space[1];
}
