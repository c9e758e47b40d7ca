/** The entries of a composer's plus menu, and the menu's position. */
import type { IconName, NamedIcon } from '@/components/ui/icons/Icon';
import { resolvePopoverPosition } from '@/components/ui/popover/resolvePopoverPosition';

/** The menu leaves out disabled entries. */
export type ComposerPlusItem = {
  /** Unique within its menu. */
  id: string;
  label: string;
  detail?: string | null;
  icon: IconName | NamedIcon;
  onPress: () => void;
  disabled?: boolean;
  destructive?: boolean;
};

/**
 * The distance by which the menu moves from the position in its styles, and its maximum height, or null if all of it
 * fits.
 */
export type PlusMenuPlacement = { shift: number; maxHeight: number | null };

const MIN_ROOM = 160;

/** All coordinates are those of the window. */
export function plusMenuPlacement({
  anchorY,
  contentHeight,
  room,
}: {
  /** The position that the styles give the menu's lower edge. */
  anchorY: number;
  contentHeight: number;
  room: { top: number; bottom: number };
}): PlusMenuPlacement {
  const { edgeY, maxHeight } = resolvePopoverPosition({
    anchor: { x: 0, y: anchorY, width: 0, height: 0 },
    viewport: { left: 0, right: Number.POSITIVE_INFINITY, ...room },
    placement: 'top-start',
    width: 0,
    maxHeight: Math.max(MIN_ROOM, room.bottom - room.top),
    offset: 0,
    contentHeight,
    flip: false,
  });
  return { shift: edgeY - anchorY, maxHeight: contentHeight > maxHeight ? maxHeight : null };
}

export function plusItemTestId(id: string): string {
  return `composer-plus-menu-item-${id.replace(/[^\w-]/g, '-')}`;
}
