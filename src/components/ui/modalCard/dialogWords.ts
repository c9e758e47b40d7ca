/**
 * The ids of the texts that name and describe a dialog to screen readers. Its frame refers to them, and its
 * zones set them on the texts.
 */
import { createContext, use } from 'react';

export type DialogWords = {
  titleId?: string;
  descriptionId?: string;
  /** Called when the user types into a field. From then on, a press beside the dialog doesn't close it. */
  noteTyping?: () => void;
};

export const DialogWordsContext = createContext<DialogWords>({});

export function useDialogWords(): DialogWords {
  return use(DialogWordsContext);
}
