/** Keeps the typed text and the session's stored draft in sync, without a write for every key. */
import { type Clock, systemClock } from '@/utils/clock';

export const DRAFT_SAVE_DELAY_MS = 2_000;

type DraftServices = {
  /** False when the store has no room for the draft. */
  save(text: string): boolean;
  show(text: string): void;
};

export function createDraftKeeper(stored: string, { save, show }: DraftServices, clock: Clock = systemClock) {
  let typed = stored;
  /** The draft that was last read from or written to the store. */
  let synced = stored;
  let cancelSave = () => {};

  const put = (text: string) => {
    typed = text;
    show(text);
  };

  const flush = () => {
    cancelSave();
    if (typed === synced) return;
    // The store drops a blank draft.
    if (save(typed)) synced = typed.trim() ? typed : '';
  };

  return {
    text: () => typed,
    flush,

    /** The first character of a draft and its removal are stored at once, other changes after a pause. */
    type(text: string): void {
      put(text);
      cancelSave();
      if (!text.trim() !== !synced) flush();
      else if (synced) cancelSave = clock.after(DRAFT_SAVE_DELAY_MS, flush);
    },

    /** Stores a text that the app adds or removes at once, since the other copy of that text is about to be deleted. */
    write(text: string): void {
      put(text);
      flush();
    },

    /**
     * Takes over a draft that was written elsewhere. Text that was typed since the last save is more important, and
     * overwrites it.
     */
    adopt(draft: string): void {
      if (draft === synced || draft === typed) return;
      const hasUnsavedWords = typed !== synced && typed.trim() !== '';
      synced = draft;
      if (hasUnsavedWords) return;
      cancelSave();
      put(draft);
    },
  };
}
