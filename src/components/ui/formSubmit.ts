import { createContext } from 'react';

/** What Enter does in the single-line fields of a form: the same as the button that ends it. */
export const FormSubmit = createContext<(() => void) | undefined>(undefined);
