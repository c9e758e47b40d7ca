/** Sizes of the floating header of a persona's conversation, in points. "Compact" is its form on phones. */

import { touchSize } from '@/components/ui/hitArea';

export const GLASS_AVATAR_SIZE = 60;
export const DESKTOP_GLASS_AVATAR_SIZE = 56;
/** The leading control, and the height of the capsule that holds the actions. */
export const GLASS_CONTROL_SIZE = touchSize(40);
/** Where the row of actions ends, below the safe area. */
export const GLASS_ACTIONS_BOTTOM = 46;
/** How far below the safe area a frameless window can be dragged by the header. */
export const GLASS_DRAG_HEIGHT = 60;
export const DESKTOP_TOP_FADE_SOLID = 60;
export const COMPACT_NAME_PILL_GAP = 4;
export const GLASS_STATUS_PILL_GAP = 4;
export const GLASS_STATUS_PILL_HEIGHT = 22;
export const GLASS_STATUS_LINE_GAP = 4;
export const GLASS_STATUS_LINE_HEIGHT = 24;

/** Above and below the header's content. */
export const GLASS_PADDING = 6;
export const GLASS_NAME_PILL_HEIGHT = 26;
/** On wide windows the name lies over the lower edge of the face. */
const DESKTOP_NAME_OVERLAP = 10;

export function glassAvatarSize(compact: boolean): number {
  return compact ? GLASS_AVATAR_SIZE : DESKTOP_GLASS_AVATAR_SIZE;
}

/** From the face down to the name. */
export function namePillOffset(compact: boolean): number {
  return compact ? COMPACT_NAME_PILL_GAP : -DESKTOP_NAME_OVERLAP;
}

/** What the header covers below the safe area. */
export function wobbaGlassHeaderContentHeight(compact = false): number {
  const status = compact ? GLASS_STATUS_PILL_GAP + GLASS_STATUS_PILL_HEIGHT : GLASS_STATUS_LINE_HEIGHT;
  return (
    GLASS_PADDING +
    glassAvatarSize(compact) +
    namePillOffset(compact) +
    GLASS_NAME_PILL_HEIGHT +
    status +
    GLASS_PADDING
  );
}
