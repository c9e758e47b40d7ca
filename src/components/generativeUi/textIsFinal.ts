import { createContext } from 'react';

/** Whether the text around a block no longer grows: a block that is unfinished then stays so. */
export const TextIsFinal = createContext(false);
