/** What the user is writing in editors within a transcript. It outlives the page, like what the composer holds. */
import { captureAccount } from '../server/captureAccount';
import { loadMessageEdit, saveMessageEdit } from '../settings/persistence';

export type Edit = { text: string; hasFocus?: boolean };

type Edits = {
  /** A command's prompt may ask for a password. */
  isSameAccount: () => boolean;
  /** By what they belong to: the id of a message that is being changed, or the question of a running command. */
  texts: Map<string, Edit>;
};

const bySession = new Map<string, Edits>();

function editsOf(sessionId: string): Map<string, Edit> {
  const existing = bySession.get(sessionId);
  if (existing?.isSameAccount()) return existing.texts;
  const texts = new Map<string, Edit>();
  bySession.set(sessionId, { isSameAccount: captureAccount(), texts });
  return texts;
}

export function editOf(sessionId: string, key: string): Edit | null {
  return editsOf(sessionId).get(key) ?? null;
}

export function keepEdit(sessionId: string, key: string, edit: Edit | null): void {
  const edits = editsOf(sessionId);
  if (edit) edits.set(key, edit);
  else edits.delete(key);
}

/** The edit of a message also outlives a reload. What is typed for a command is not stored: it may be a password. */
export function messageEditOf(sessionId: string, messageId: string): Edit | null {
  const text = loadMessageEdit(sessionId, messageId);
  return editOf(sessionId, messageId) ?? (text === undefined ? null : { text });
}

export function keepMessageEdit(sessionId: string, messageId: string, edit: Edit | null): void {
  // A mere change of the focus stores nothing: another tab may have sent the message since.
  const isChanged = !edit || edit.text !== editOf(sessionId, messageId)?.text;
  keepEdit(sessionId, messageId, edit);
  if (isChanged) saveMessageEdit(sessionId, messageId, edit?.text);
}

/** Whether the user was writing in one of the editors when the page was removed. */
export function isEditing(sessionId: string): boolean {
  return [...editsOf(sessionId).values()].some(({ hasFocus }) => hasFocus);
}
