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
      const next = rowAfterKey(event.key, at, rows.length);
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

/** `at` is -1 while no row has the focus. */
function rowAfterKey(key: string, at: number, count: number): number | null {
  switch (key) {
    case 'ArrowDown':
      return (at + 1) % count;
    case 'ArrowUp':
      return (at > 0 ? at : count) - 1;
    case 'Home':
      return 0;
    case 'End':
      return count - 1;
    default:
      return null;
  }
}
