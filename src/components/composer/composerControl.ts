/** The shapes that the controls of the composers share. */
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export const composerControl = {
  panel: { borderRadius: ui.radius.card },
  iconButton: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[1],
    height: ui.control.compact,
    minWidth: ui.control.compact,
    borderRadius: ui.radius.pill,
  },
  /**
   * This depends on the current fonts: a style sheet that uses it must also read a colour of the theme to update with
   * them.
   */
  get label() {
    return { ...ui.type.label, ...semiBoldText() };
  },
} as const;
