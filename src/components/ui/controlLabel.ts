import { createContext } from 'react';

/** The words beside a control, for those inside that have no name of their own to tell screen readers. */
export const ControlLabel = createContext<string | undefined>(undefined);
