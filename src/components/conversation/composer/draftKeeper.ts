/** Keeps the typed text and the session's stored draft in sync, without a write for every key. */
import { type Clock, systemClock } from '@/utils/clock';

export const DRAFT_SAVE_DELAY_MS = 2_000;

export function createDraftKeeper(
  stored: string,
  { save, show }: { save: (text: string) => void; show: (text: string) => void },
  clock: Clock = systemClock,
) {
  let typed = stored;
  /** The draft that was last read from or written to the store. */
  let synced = stored;
  let cancelSave = () => {};

  const flush = () => {
    cancelSave();
    if (typed === synced) return;
    // The store drops a blank draft.
    synced = typed.trim() ? typed : '';
    save(typed);
  };

  return {
    text: () => typed,
    flush,

    /** The first character of a draft and its removal are stored at once, other changes after a pause. */
    type(text: string): void {
      typed = text;
      show(text);
      cancelSave();
      if (!text.trim() !== !synced) flush();
      else if (synced) cancelSave = clock.after(DRAFT_SAVE_DELAY_MS, flush);
    },

    /** Stores a text that the app adds or removes at once, since the other copy of that text is about to be deleted. */
    write(text: string): void {
      typed = text;
      show(text);
      flush();
    },

    /**
     * Takes over a draft that was written elsewhere. Text that was typed since the last save is more important, and
     * overwrites it.
     */
    adopt(draft: string): void {
      if (draft === synced) return;
      const hasUnsavedWords = typed !== synced && typed.trim() !== '';
      synced = draft;
      if (hasUnsavedWords) return;
      cancelSave();
      typed = draft;
      show(draft);
    },
  };
}
