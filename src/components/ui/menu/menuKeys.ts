/** Keyboard control of the menus that the app draws, in browsers. */

import type { KeyboardEvent } from 'react';
import { viewElement } from '@/platform/viewElement';

const USABLE_ROWS = '[role^="menuitem"]:not([aria-disabled="true"])';

/** Returns the key handler of a panel. `onBack` closes a submenu. */
export function menuKeys(onBack?: () => void) {
  return {
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const rows = [...event.currentTarget.querySelectorAll<HTMLElement>(USABLE_ROWS)];
      const at = event.target instanceof HTMLElement ? rows.indexOf(event.target) : -1;
      const row = rows[at];
      const next = rowAfterKey(event.key, at, rows);
      if (next !== null) rows[next]?.focus();
      else if (onBack && (event.key === 'ArrowLeft' || event.key === 'Escape')) onBack();
      else if (event.key === ' ' || (event.key === 'ArrowRight' && row?.ariaHasPopup)) row?.click();
      else return;
      event.preventDefault();
    },
  };
}

/** After opening a menu by the keyboard, the user continues at the first row. */
export function focusMenu(panel: unknown, onFirstRow: boolean): void {
  const menu = viewElement(panel);
  const row = onFirstRow ? menu?.querySelector<HTMLElement>(USABLE_ROWS) : null;
  (row ?? menu)?.focus({ preventScroll: true });
}

/** `at` is -1 while no row has the focus. In a grid, the arrows lead to the neighbour at which they point. */
function rowAfterKey(key: string, at: number, rows: readonly HTMLElement[]): number | null {
  const count = rows.length;
  const tops = rows.map((row) => row.getBoundingClientRect().top);
  const columns = tops.filter((top) => top === tops[0]).length;
  // Where all stand side by side, each arrow leads on.
  const below = columns < count ? columns : 1;
  switch (key) {
    case 'ArrowDown':
      return at < 0 ? 0 : (at + below) % count;
    case 'ArrowUp':
      return at < 0 ? count - 1 : (at - below + count) % count;
    case 'ArrowRight':
      return columns > 1 ? (at + 1) % count : null;
    case 'ArrowLeft':
      return columns > 1 ? (at > 0 ? at : count) - 1 : null;
    case 'Home':
      return 0;
    case 'End':
      return count - 1;
    default:
      return null;
  }
}
