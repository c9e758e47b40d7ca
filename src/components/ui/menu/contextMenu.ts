/**
 * Opens context menus from any code. The desktop host shows the system's own menu; elsewhere
 * `ContextMenuProvider` draws one.
 */

import { hostCommand } from '@/platform/desktopHostCommands';
import { isTauri } from '@/utils/tauri';
import type { IconName, NamedIcon } from '../icons/Icon';
import type { LayoutRect } from '../layout/computeLayout';

export type ContextMenuItem = {
  type?: 'item';
  /** Unique in the whole menu, including its submenus, since the desktop host answers with it. */
  key: string;
  label: string;
  icon?: IconName | NamedIcon;
  destructive?: boolean;
  disabled?: boolean;
  /** If set, a check mark or its empty place replaces the icon. */
  checked?: boolean;
  /** The menu neither awaits the result nor catches its failure. */
  onSelect: () => unknown;
};

export type ContextMenuSubmenu = {
  type: 'submenu';
  key: string;
  label: string;
  icon?: IconName | NamedIcon;
  items: readonly ContextMenuEntry[];
};

export type ContextMenuEntry = ContextMenuItem | { type: 'separator'; key: string } | ContextMenuSubmenu;

/** In window coordinates. `anchor` is the view that the menu belongs to and must not cover. */
export type ContextMenuPoint = { x: number; y: number; anchor?: LayoutRect };

export type ContextMenuOptions = {
  point: ContextMenuPoint;
  entries: readonly ContextMenuEntry[];
  width?: number;
  /** With "popover", the app draws the menu inside the desktop host too. */
  presentation?: 'popover';
  density?: 'default' | 'compact';
};

type HostMenuEntry =
  | { type: 'separator'; key: string }
  | { type: 'submenu'; key: string; label: string; items: HostMenuEntry[] }
  | { type: 'item'; key: string; label: string; destructive: boolean; disabled: boolean; checked?: boolean };

export class ContextMenuManagerClass {
  private openFn: ((options: ContextMenuOptions) => void) | null = null;
  private closeFn: (() => void) | null = null;
  private nativeSequence = 0;

  setFunctions(show: (options: ContextMenuOptions) => void, hide: () => void): void {
    this.openFn = show;
    this.closeFn = hide;
  }

  open(options: ContextMenuOptions): void {
    if (isTauri() && options.presentation !== 'popover') void this.openNative(options);
    else this.openFn?.(options);
  }

  async openNative({ point: { x, y }, entries }: ContextMenuOptions): Promise<void> {
    const request = ++this.nativeSequence;
    // If the host can't show the menu, it counts as dismissed.
    const key = await hostCommand('show_context_menu', { x, y, entries: hostMenuEntries(entries) }).catch(
      () => null,
    );
    if (!key || request !== this.nativeSequence) return;
    const item = menuItemsByKey(entries).get(key);
    if (item && !item.disabled) item.onSelect();
  }

  /** The app can't close the system's own menu. */
  close(): void {
    this.closeFn?.();
  }
}

export const ContextMenu = new ContextMenuManagerClass();

export function isMenuItem(entry: ContextMenuEntry): entry is ContextMenuItem {
  return entry.type !== 'separator' && entry.type !== 'submenu';
}

/** If two items have the same key, the later one wins. */
function menuItemsByKey(entries: readonly ContextMenuEntry[]): Map<string, ContextMenuItem> {
  return new Map(
    entries.flatMap((entry) => {
      if (entry.type === 'submenu') return [...menuItemsByKey(entry.items)];
      return isMenuItem(entry) ? [[entry.key, entry] as const] : [];
    }),
  );
}

function hostMenuEntries(entries: readonly ContextMenuEntry[]): HostMenuEntry[] {
  return entries.map((entry) => {
    if (entry.type === 'separator') return { type: 'separator', key: entry.key };
    const { key, label } = entry;
    if (entry.type === 'submenu') return { type: 'submenu', key, label, items: hostMenuEntries(entry.items) };
    const { destructive = false, disabled = false, checked } = entry;
    return { type: 'item', key, label, destructive, disabled, ...(checked !== undefined && { checked }) };
  });
}
