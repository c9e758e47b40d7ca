import { isUntitledChatSentinel } from '@/sync/session/untitledChat';
import { onOneLine } from '@/sync/transcript/items/toolStepText';
import { t } from '@/text';

const TITLE_MAX_CHARS = 48;

/** A fork is named after its parent, else after the reply at which it branches off. */
export function forkTitle(parentName: string | undefined, reply: { text: string }): string {
  const name = parentName?.trim();
  if (name && !isUntitledChatSentinel(name)) return t('chatList.forkTitleFromParent', { name });
  // Counted by character, so that the cut leaves no half of one.
  const characters = [...onOneLine(reply.text)];
  if (characters.length === 0) return t('chatList.defaultForkTitle');
  return characters.slice(0, TITLE_MAX_CHARS).join('') + (characters.length > TITLE_MAX_CHARS ? '...' : '');
}
