import { createContext } from 'react';

/** False while the text around a block grows. In any other text, a block that is unfinished stays so. */
export const TextIsFinal = createContext(true);
