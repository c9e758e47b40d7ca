/** Finds what the simple composer recognises before the cursor: a mention, or a command at the start of the text. */
export type MentionOption = { id: string; label?: string; description?: string };

/** `start` is the index of the "@" or "/". The word ends at the cursor. */
export type WordAtCursor = { query: string; start: number };

const MAX_MATCHES = 6;

export function activeMention(textBeforeCursor: string): WordAtCursor | null {
  const match = /@([\w-]*)$/.exec(textBeforeCursor);
  return match && { query: match[1] ?? '', start: match.index };
}

export function activeSlashWord(textBeforeCursor: string): WordAtCursor | null {
  const match = /^(\s*)\/([\w.:-]*)$/.exec(textBeforeCursor);
  return match && { query: match[2] ?? '', start: match[1]?.length ?? 0 };
}

export function matchMentions(
  options: readonly MentionOption[],
  mention: WordAtCursor | null,
): MentionOption[] {
  if (!mention) return [];
  const query = mention.query.toLowerCase();
  return options
    .filter(({ id, label = '' }) => id.toLowerCase().includes(query) || label.toLowerCase().includes(query))
    .slice(0, MAX_MATCHES);
}

export function insertMention(
  text: string,
  { start }: WordAtCursor,
  cursor: number,
  id: string,
): { text: string; cursor: number } {
  const head = `${text.slice(0, start)}@${id} `;
  return { text: head + text.slice(cursor), cursor: head.length };
}
