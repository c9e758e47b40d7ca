import { createContext } from 'react';

/** Is told of a request that a conversation shows with its answers, and how tall it is: a long one is read from its start. */
export const LongRequestContext = createContext<((requestId: string, heightPx: number) => void) | null>(null);
