import { createContext } from 'react';

/**
 * Takes how far the scrolling content of a sheet is scrolled: only content at its top lets itself be dragged down with the
 * sheet. Null outside of sheets, and in browsers, where the sheet asks its content itself.
 */
export const AppSheetScrollContext = createContext<((scrollTop: number) => void) | null>(null);
