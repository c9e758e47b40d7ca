import { createContext } from 'react';

/**
 * Is called when the user unfolds or folds something: a list that follows its end then stays, and lets them read on.
 * With `stays`, it follows its end again only after the next call.
 */
export const UnfoldingContext = createContext<((stays?: boolean) => void) | null>(null);
