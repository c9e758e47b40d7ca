/** The positions of a drawn context menu and its submenu, in window pixels. */
import { ui } from '@/theme/sizeTokens';
import type { Edges } from '../popover/overlayGeometry';
import { resolvePopoverPosition } from '../popover/resolvePopoverPosition';
import type { ContextMenuEntry, ContextMenuOptions, ContextMenuSubmenu } from './contextMenu';

export type MenuPlace = { left: number; top: number; width: number; maxHeight: number };

export const MENU_ROW_HEIGHT = 34;
export const MENU_PADDING = ui.space[2];
export const MENU_SEPARATOR_MARGIN = ui.space[2];
/** Thickness of the panel's border and of a separator. */
export const MENU_LINE = 1;

export const MENU_WIDTH = 220;
const FLYOUT_WIDTH = 200;
const FLYOUT_GAP = 2;
const FLYOUT_RISE = 6;

/**
 * Places the menu below the point if there is room, else above it. The height is calculated, so the first
 * frame is already in place.
 */
export function placeContextMenu(options: ContextMenuOptions, viewport: Edges): MenuPlace {
  const { point, entries, width = MENU_WIDTH, density } = options;
  const anchor = point.anchor ?? { x: point.x, y: point.y, width: 0, height: 0 };
  const height = menuHeight(entries, density);
  const { left, side, edgeY, ...size } = resolvePopoverPosition({
    anchor,
    viewport,
    placement: 'bottom-start',
    width,
    maxHeight: viewport.bottom - viewport.top,
    offset: Math.max(0, point.y - anchor.y - anchor.height),
    contentHeight: height,
  });
  return { ...size, left, top: side === 'bottom' ? edgeY : edgeY - Math.min(height, size.maxHeight) };
}

/**
 * Places a submenu to the right of its menu, else to the left. In a window too narrow for both, it covers the
 * menu below its row.
 */
export function placeFlyout(menu: MenuPlace, rowTop: number, height: number, viewport: Edges): MenuPlace {
  const width = Math.min(FLYOUT_WIDTH, viewport.right - viewport.left);
  const maxHeight = viewport.bottom - viewport.top;
  const beside = [menu.left + menu.width + FLYOUT_GAP, menu.left - FLYOUT_GAP - width].find(
    (left) => left >= viewport.left && left + width <= viewport.right,
  );
  const top = beside === undefined ? rowTop + MENU_ROW_HEIGHT : rowTop - FLYOUT_RISE;
  return {
    left: beside ?? viewport.right - width,
    top: Math.max(viewport.top, Math.min(top, viewport.bottom - height)),
    width,
    maxHeight,
  };
}

export function menuHeight(
  entries: readonly ContextMenuEntry[],
  density?: ContextMenuOptions['density'],
): number {
  const separator = MENU_LINE + (density === 'compact' ? 0 : 2 * MENU_SEPARATOR_MARGIN);
  return entries.reduce(
    (height, entry) => height + (entry.type === 'separator' ? separator : MENU_ROW_HEIGHT),
    2 * (MENU_PADDING + MENU_LINE),
  );
}

/** Submenus don't nest further: the items of a submenu within a submenu are listed inline, with their labels only. */
export function flyoutEntries({ items }: ContextMenuSubmenu): ContextMenuEntry[] {
  return items.flatMap((entry): ContextMenuEntry[] => {
    if (entry.type === 'separator') return [entry];
    if (entry.type !== 'submenu') return [{ ...entry, checked: undefined }];
    return entry.items.flatMap((inner): ContextMenuEntry[] => {
      if (inner.type === 'submenu') return [];
      if (inner.type === 'separator') return [inner];
      const { key, label, disabled, onSelect } = inner;
      return [{ key, label, disabled, onSelect }];
    });
  });
}
