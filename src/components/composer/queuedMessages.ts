/** Decides how many queued messages show, and with which text. */
import { parseShareMessage, SHARE_UNTRUSTED_MARKER } from '@/sync/share/shareMessage';
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import { withSkillNames } from '@/sync/submissions/skillBlocks';
import { t } from '@/text';
import { withoutAnswer } from '@/utils/hiddenValues';

const QUEUED_COLLAPSED_VISIBLE = 2;
export const QUEUED_EXPANDED_MAX_HEIGHT = 260;

export function queuedPanelLayout(count: number, expanded: boolean) {
  const total = Math.max(0, Math.floor(count));
  const showToggle = total > QUEUED_COLLAPSED_VISIBLE;
  const visibleCount = expanded ? total : Math.min(total, QUEUED_COLLAPSED_VISIBLE);
  return { visibleCount, hiddenCount: total - visibleCount, showToggle, scrollable: showToggle && expanded };
}

export function queuedMessagePreview(
  message: Pick<OutboxMessage, 'text' | 'skills' | 'images' | 'attachments'>,
): string {
  const { text, skills, images, attachments } = message;
  const skillNames = skills.map(({ name }) => name);
  const words = withSkillNames(skillNames, withoutAnswer(withoutMaterial(text)));
  if (words) return words;
  if (images.length > 0) return t('i18nSession.images', { count: images.length });
  // A space keeps the row as high as the others.
  return attachments.map(({ name }) => name).join(', ') || ' ';
}

/** What another app has shared follows the words, in a form that is meant for the agent. */
function withoutMaterial(text: string): string {
  return parseShareMessage(text) ? text.slice(0, text.lastIndexOf(SHARE_UNTRUSTED_MARKER)).trim() : text;
}
