/** The one menu that floats beside a selected message. `MessageSelectionHost` renders it. */
import { create } from 'zustand';
import type { LayoutRect } from '@/components/ui/layout/computeLayout';
import { type ContextMenuEntry, type ContextMenuItem, isMenuItem } from '@/components/ui/menu/contextMenu';

export type MessageSelectionMenu = {
  /** The id of the message. */
  owner: string;
  /** The rectangle of the selected lines, or of the whole bubble. Both are in window coordinates. */
  anchor: LayoutRect;
  bubbleAnchor: LayoutRect;
  /** A handle is being moved, and the menu keeps out of its way. */
  dragging: boolean;
  entries: readonly ContextMenuEntry[];
  /** Runs once the menu has closed or another owner's has taken its place. */
  onDismiss?: () => void;
};

type MessageSelectionStore = {
  menu: MessageSelectionMenu | null;
  open: (menu: MessageSelectionMenu) => void;
  setDragging: (owner: string, dragging: boolean, anchor?: LayoutRect) => void;
  /** Without an owner, closes whichever menu is open. */
  close: (owner?: string) => void;
};

export const useMessageSelectionStore = create<MessageSelectionStore>()((set, get) => ({
  menu: null,

  open: (menu) => {
    const before = get().menu;
    set({ menu });
    if (before?.owner !== menu.owner) before?.onDismiss?.();
  },
  setDragging: (owner, dragging, anchor) => {
    const { menu } = get();
    if (menu?.owner !== owner) return;
    const next = { ...menu, dragging, anchor: anchor ?? menu.anchor };
    if (next.dragging !== menu.dragging || next.anchor !== menu.anchor) set({ menu: next });
  },
  close: (owner) => {
    const { menu } = get();
    if (!menu || (owner !== undefined && owner !== menu.owner)) return;
    set({ menu: null });
    menu.onDismiss?.();
  },
}));

export function closeMessageSelection(owner?: string): void {
  useMessageSelectionStore.getState().close(owner);
}

export function flatMenuItems(entries: readonly ContextMenuEntry[]): ContextMenuItem[] {
  return entries.filter(isMenuItem);
}
