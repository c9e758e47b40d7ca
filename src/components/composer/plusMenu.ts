/** The entries of a composer's plus menu, and where the menu lies. */
import type { AskedIcon, IconName } from '@/components/ui/icons/Icon';
import { resolvePopoverPosition } from '@/components/ui/popover/resolvePopoverPosition';

/** A disabled one is left out. */
export type ComposerPlusItem = {
  /** Unique within its menu. */
  id: string;
  label: string;
  detail?: string | null;
  icon: IconName | AskedIcon;
  onPress: () => void;
  disabled?: boolean;
  destructive?: boolean;
};

/** How far it moves from the place that its styles give it, and its greatest height; null while all of it fits. */
export type PlusMenuPlacement = { shift: number; maxHeight: number | null };

const MIN_ROOM = 160;

/** Lengths are in window pixels. */
export function plusMenuPlacement({
  anchorY,
  contentHeight,
  room,
}: {
  /** Where its styles put its lower edge. */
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
