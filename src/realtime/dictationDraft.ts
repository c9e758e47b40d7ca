/** Writes what is being dictated into a draft that its author may go on editing meanwhile. */

export type DictationDraftWriter = ReturnType<typeof createDictationDraftWriter>;

type DraftPlace = {
  /** The text when dictation begins. */
  draft: string;
  /** Where to insert the words; by default at the end. */
  cursor?: number | null;
  getDraft: () => string;
  setDraft: (text: string) => void;
};

const isWordCharacter = (character: string) => /^[A-Za-z0-9]$/.test(character);

/** A blank stands only between two words in Latin letters: Chinese and punctuation follow without one. */
export function dictationSeparator(left: string, right: string): '' | ' ' {
  return isWordCharacter(left.slice(-1)) && isWordCharacter(right.slice(0, 1)) ? ' ' : '';
}

function dictationInsertPoint(draft: string, cursor: number | null | undefined): number {
  if (cursor == null || !Number.isFinite(cursor)) return draft.length;
  return Math.min(draft.length, Math.max(0, Math.trunc(cursor)));
}

/** Serves one take: each text it is given is all that was recognised of the take so far. */
export function createDictationDraftWriter({ draft, cursor, getDraft, setDraft }: DraftPlace) {
  const insertAt = dictationInsertPoint(draft, cursor);
  let head = draft.slice(0, insertAt);
  let tail = draft.slice(insertAt);
  let dictated = '';
  /** How much of the take has been shown. */
  let shown = 0;
  /** How much of it the author rewrote or removed, which must not come back. */
  let skipped = 0;

  const render = (text: string) =>
    head + dictationSeparator(head, text) + text + dictationSeparator(text, tail) + tail;

  /** Finds the dictated words in a draft that was edited since the last update. */
  const reanchor = (current: string, transcript: string) => {
    if (current === render(dictated)) return;
    const at = dictated ? current.lastIndexOf(dictated) : -1;
    if (at === -1) {
      // The author removed or rewrote the words. Only new ones are added, at the end.
      head = current;
      tail = '';
      skipped = Math.max(skipped, Math.min(transcript.length, shown));
      dictated = '';
      return;
    }
    head = current.slice(0, at);
    tail = current.slice(at + dictated.length);
    // `render` adds these spaces again.
    if (head.endsWith(' ') && dictationSeparator(head.trimEnd(), dictated)) head = head.slice(0, -1);
    if (tail.startsWith(' ') && dictationSeparator(dictated, tail.trimStart())) tail = tail.slice(1);
  };

  return {
    /** Returns the resulting draft. */
    update(transcript: string): string {
      const text = transcript.trim();
      const current = getDraft();
      reanchor(current, text);
      dictated = skipped > 0 ? text.slice(skipped).trimStart() : text;
      shown = text.length;
      const next = render(dictated);
      if (next !== current) setDraft(next);
      return next;
    },
    /** The draft as it would read with another text in place of the dictated one. */
    compose: (text: string) => render(text.trim()),
    dictated: () => dictated,
  };
}
