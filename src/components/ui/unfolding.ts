import { createContext } from 'react';

/**
 * Called when the user unfolds or folds something. A list that follows its end then stays where it is, so
 * that the user can read on. With `stays`, it follows its end again only after the next call.
 */
export const UnfoldingContext = createContext<((stays?: boolean) => void) | null>(null);
