/** Sizes of the floating header of a persona's conversation, in points. "Compact" is its layout for phones. */

export const GLASS_AVATAR_SIZE = 60;
export const DESKTOP_GLASS_AVATAR_SIZE = 56;
/** Size of the leading control, and height of the capsule around the actions. */
export const GLASS_CONTROL_SIZE = 40;
/** Distance from the safe area to the lower edge of the actions. */
export const GLASS_ACTIONS_BOTTOM = 46;
/** Height of the area below the safe area by which a frameless window can be dragged. */
export const GLASS_DRAG_HEIGHT = 60;
export const DESKTOP_TOP_FADE_SOLID = 60;
export const COMPACT_NAME_PILL_GAP = 4;
export const GLASS_STATUS_PILL_GAP = 4;
export const GLASS_STATUS_PILL_HEIGHT = 22;
export const GLASS_STATUS_LINE_GAP = 4;
export const GLASS_STATUS_LINE_HEIGHT = 24;

/** Padding above and below the header's content. */
export const GLASS_PADDING = 6;
export const GLASS_NAME_PILL_HEIGHT = 26;
/** In a wide window, the name overlaps the lower edge of the face by this much. */
const DESKTOP_NAME_OVERLAP = 10;

export function glassAvatarSize(compact: boolean): number {
  return compact ? GLASS_AVATAR_SIZE : DESKTOP_GLASS_AVATAR_SIZE;
}

/** Distance from the face to the name. */
export function namePillOffset(compact: boolean): number {
  return compact ? COMPACT_NAME_PILL_GAP : -DESKTOP_NAME_OVERLAP;
}

/** Height of the area below the safe area that the header covers. */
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
