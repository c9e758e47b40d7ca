import { createContext } from 'react';

/**
 * Reports the height of a request that is shown with its answers, so that the list can scroll to the start of a long
 * one.
 */
export const LongRequestContext = createContext<((requestId: string, heightPx: number) => void) | null>(null);
