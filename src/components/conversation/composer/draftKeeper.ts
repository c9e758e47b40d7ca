/** Keeps what is being typed and the session's stored draft in step, without a write for every key. */
import { type Clock, systemClock } from '@/utils/clock';

export const DRAFT_SAVE_DELAY_MS = 2_000;

export function createDraftKeeper(
  stored: string,
  { save, show }: { save: (text: string) => void; show: (text: string) => void },
  clock: Clock = systemClock,
) {
  let typed = stored;
  /** What was last read from the store or written to it. */
  let synced = stored;
  let cancelSave = () => {};

  const flush = () => {
    cancelSave();
    if (typed === synced) return;
    // The store keeps no blank draft.
    synced = typed.trim() ? typed : '';
    save(typed);
  };

  return {
    text: () => typed,
    flush,

    /** That there is a draft, or none any more, is stored at once. */
    type(text: string): void {
      typed = text;
      show(text);
      cancelSave();
      if (!text.trim() !== !synced) flush();
      else if (synced) cancelSave = clock.after(DRAFT_SAVE_DELAY_MS, flush);
    },

    /** For words that the app puts there or takes away: their other copy is about to go. */
    write(text: string): void {
      typed = text;
      show(text);
      flush();
    },

    /** Somebody else wrote the draft. What was typed since the last save counts for more, and is saved over it. */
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
