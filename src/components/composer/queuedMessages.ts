/** How many of the queued messages show, and as what. */
import type { OutboxMessage } from '@/sync/submissions/outboxMessage';
import { t } from '@/text';

export const QUEUED_COLLAPSED_VISIBLE = 2;
export const QUEUED_EXPANDED_MAX_HEIGHT = 260;

export function queuedPanelLayout(count: number, expanded: boolean) {
  const total = Math.max(0, Math.floor(count));
  const showToggle = total > QUEUED_COLLAPSED_VISIBLE;
  const visibleCount = expanded ? total : Math.min(total, QUEUED_COLLAPSED_VISIBLE);
  return { visibleCount, hiddenCount: total - visibleCount, showToggle, scrollable: showToggle && expanded };
}

export function queuedMessagePreview({
  text,
  skills,
  images,
}: Pick<OutboxMessage, 'text' | 'skills' | 'images'>): string {
  const words = [...skills.map(({ name }) => `@${name}`), text].join(' ').trim();
  // A blank keeps the row as high as the others.
  return words || (images.length > 0 ? t('i18nSession.images', { count: images.length }) : ' ');
}
