import { createContext } from 'react';

/** Reports the height of a request in a row of the list, which then scrolls to the start of a long one. */
export const LongRequestContext = createContext<((requestId: string, heightPx: number) => void) | null>(null);
