import { createContext } from 'react';

/**
 * Reports the height of a request, or of the tool's card that belongs to it, so that the list can scroll to the start of
 * a long one.
 */
export const LongRequestContext = createContext<((requestId: string, heightPx: number) => void) | null>(null);
