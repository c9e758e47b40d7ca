import { createContext } from 'react';

/** Is called when the user unfolds something: a list that follows its end then stays, and lets them read on. */
export const UnfoldingContext = createContext<(() => void) | null>(null);
