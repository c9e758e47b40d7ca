/** What a message shows of its text, and of its time. */
import { type ParsedShareMessage, parseShareMessage } from '@/sync/share/shareMessage';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';

export type UserBubbleView = { displayText: string; share: ParsedShareMessage | null };

// Making a format costs as much as using it a hundred times.
const MONTH_AND_DAY = new Intl.DateTimeFormat(undefined, { month: 'short', day: 'numeric' });

export function userBubbleView({
  text = '',
  displayText,
}: Partial<Pick<UserTextMessage, 'text' | 'displayText'>>): UserBubbleView {
  const share = parseShareMessage(text) ?? parseShareMessage(displayText ?? '');
  return { displayText: share?.prompt ?? displayText ?? text, share };
}

/** Empty for what is no time. */
export function formatMonthDayTime(at: number): string {
  const date = new Date(at);
  if (Number.isNaN(date.getTime())) return '';
  const clock = [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  return `${MONTH_AND_DAY.format(date)} ${clock}`;
}
