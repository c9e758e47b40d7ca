import { createContext } from 'react';

/**
 * Receives the scroll offset of a sheet's content: the sheet can be dragged down only while the content is at
 * its top. Null outside of sheets, and in browsers, where the sheet reads the offset itself.
 */
export const AppSheetScrollContext = createContext<((scrollTop: number) => void) | null>(null);
