import { createContext } from 'react';

/** The label of a row or field. Controls in it use this for screen readers where they have no label of their own. */
export const ControlLabel = createContext<string | undefined>(undefined);
