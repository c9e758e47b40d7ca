/** The way to a context menu for any code. The desktop host draws its system's own; elsewhere `ContextMenuProvider` does. */

import { hostCommand } from '@/platform/desktopHostCommands';
import { isTauri } from '@/utils/tauri';
import type { AskedIcon, IconName } from '../icons/Icon';
import type { LayoutRect } from '../layout/computeLayout';

export type ContextMenuItem = {
  type?: 'item';
  /** Unique in the whole menu, submenus included: the desktop host answers with it. */
  key: string;
  label: string;
  icon?: IconName | AskedIcon;
  destructive?: boolean;
  disabled?: boolean;
  /** True or false, it takes the place of the icon. */
  checked?: boolean;
  /** The menu neither waits for it nor catches its failure. */
  onSelect: () => unknown;
};

export type ContextMenuSubmenu = {
  type: 'submenu';
  key: string;
  label: string;
  icon?: IconName | AskedIcon;
  items: readonly ContextMenuEntry[];
};

export type ContextMenuEntry = ContextMenuItem | { type: 'separator'; key: string } | ContextMenuSubmenu;

/** In the window. `anchor` is the view that the menu belongs to and leaves uncovered. */
export type ContextMenuPoint = { x: number; y: number; anchor?: LayoutRect };

export type ContextMenuOptions = {
  point: ContextMenuPoint;
  entries: readonly ContextMenuEntry[];
  width?: number;
  /** "popover" has the app draw the menu inside the desktop host too. */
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
    // A menu that the host can't show is like one that was dismissed.
    const key = await hostCommand('show_context_menu', { x, y, entries: hostMenuEntries(entries) }).catch(
      () => null,
    );
    if (!key || request !== this.nativeSequence) return;
    const item = menuItemsByKey(entries).get(key);
    if (item && !item.disabled) item.onSelect();
  }

  /** The system's own menu is not the app's to close. */
  close(): void {
    this.closeFn?.();
  }
}

export const ContextMenu = new ContextMenuManagerClass();

export function isMenuItem(entry: ContextMenuEntry): entry is ContextMenuItem {
  return entry.type !== 'separator' && entry.type !== 'submenu';
}

/** Of two items with one key the later counts. */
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
