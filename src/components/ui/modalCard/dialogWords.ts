/** The ids of the texts by which screen readers announce a dialog. Its frame names them, its zones put them on the texts. */
import { createContext, use } from 'react';

export type DialogWords = { titleId?: string; descriptionId?: string };

export const DialogWordsContext = createContext<DialogWords>({});

export function useDialogWords(): DialogWords {
  return use(DialogWordsContext);
}
