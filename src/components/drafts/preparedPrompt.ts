/** The prompt that the app has written into a composer, for as long as it is there unedited. */
import {
  loadPreparedPrompts,
  loadSessionDrafts,
  type PreparedPrompt,
  savePreparedPrompts,
} from '@/sync/settings/persistence';

export function preparedPromptIn(sessionId: string, draft: string): PreparedPrompt | null {
  const prompt = new Map(Object.entries(loadPreparedPrompts())).get(sessionId);
  return prompt && placeOf(prompt.text, draft) >= 0 ? prompt : null;
}

/** Stores the prompt for as long as its draft exists, which may be sent after a restart. */
export function rememberPreparedPrompt(sessionId: string, prompt: PreparedPrompt): void {
  const drafts = new Map(Object.entries(loadSessionDrafts()));
  const others = Object.entries(loadPreparedPrompts()).filter(
    ([id, { text }]) => id !== sessionId && placeOf(text, drafts.get(id) ?? '') >= 0,
  );
  savePreparedPrompts(Object.fromEntries([...others, [sessionId, prompt]]));
}

/** Removes the prompt, and keeps what the user has typed around it. */
export function withoutPrompt(draft: string, prompt: string): string {
  const start = placeOf(prompt, draft);
  if (start < 0) return draft;
  const typed = [draft.slice(0, start), draft.slice(start + prompt.length)];
  return typed
    .map((text) => text.trim())
    .filter(Boolean)
    .join('\n\n');
}

/** The prompt must be on lines of its own. Within a line it is part of what the user wrote. */
function placeOf(prompt: string, draft: string): number {
  return prompt ? `\n${draft}\n`.indexOf(`\n${prompt}\n`) : -1;
}
