/**
 * The ids of the texts that name and describe a dialog to screen readers. Its frame refers to them, and its
 * zones set them on the texts.
 */
import { createContext, use } from 'react';

export type DialogWords = {
  titleId?: string;
  descriptionId?: string;
  /**
   * Called with true when the user types into a field. From then on, only Escape and its own buttons close the dialog,
   * until this is called with false: the words have been sent, and the dialog shows what became of them.
   */
  noteTyping?: (hasWords: boolean) => void;
};

export const DialogWordsContext = createContext<DialogWords>({});

export function useDialogWords(): DialogWords {
  return use(DialogWordsContext);
}
