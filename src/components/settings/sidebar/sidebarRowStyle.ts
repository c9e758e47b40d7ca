/** Sizes shared by all rows, cards and inputs of a sidebar. */
import { ui } from '@/theme/sizeTokens';

/**
 * Applied as a fixed height, so the content of a row can't stretch it.
 */
export const SIDEBAR_ROW_HEIGHT = 36;
/**
 * Width of the column for the icon, wider than the icons of 16 in it, so that labels start at the
 * same place.
 */
export const SIDEBAR_ROW_ICON = 24;
/** Distance from the sidebar's edge to a row, card or input. */
export const SIDEBAR_ROW_INSET = ui.space[2];
export const SIDEBAR_ROW_PADDING = ui.space[3];
export const SIDEBAR_NEST_INDENT = ui.space[4];
export const SIDEBAR_ROW_GAP = ui.space[2];
export const SIDEBAR_SECTION_CONTENT_HEIGHT = 28;

/**
 * Takes the width that the icon leaves, which lets a long label be cut off within the row.
 */
export const sidebarRowLabel = { ...ui.type.body, flex: 1, marginLeft: SIDEBAR_ROW_GAP } as const;

/**
 * The indent moves only the content: the background still spans the whole row. When active is set,
 * restingBackground has no effect.
 */
export function sidebarRowStyle(
  activeBackground: string,
  {
    active = false,
    nestedIndent = 0,
    restingBackground = 'transparent',
    paddingRight = SIDEBAR_ROW_PADDING,
  }: { active?: boolean; nestedIndent?: number; restingBackground?: string; paddingRight?: number } = {},
) {
  return {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'stretch',
    height: SIDEBAR_ROW_HEIGHT,
    paddingLeft: SIDEBAR_ROW_PADDING + nestedIndent,
    paddingRight,
    marginHorizontal: SIDEBAR_ROW_INSET,
    borderRadius: ui.radius.control,
    backgroundColor: active ? activeBackground : restingBackground,
  } as const;
}
