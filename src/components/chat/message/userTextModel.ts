/** What the bubble of a user's message shows, worked out from the message alone. */
import { cardIdOfReplyMessage } from '@/attention/cardReplyPlan';
import { type ParsedShareMessage, parseShareMessage } from '@/sync/share/shareMessage';
import { SKILL_TAG } from '@/sync/submissions/skillBlocks';
import { failedTaskSessionId, parseLegacyReplyText } from '@/sync/transcript/items/replyText';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { USER_TEXT_PRECOLLAPSE_CHARS } from '@/sync/transcript/transcriptLimits';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { persistedMessageId } from '../list/buildChatRows';

export type UserTextModel = {
  shownText: string;
  copyText: string;
  share: ParsedShareMessage | null;
  reply: ReplyTo | null;
  startsFolded: boolean;
  /** The decision card that this message answers. */
  cardId: string | null;
  /** The background conversation whose failure this message reports. */
  failedTaskId: string | null;
};

export type UserBubbleView = { displayText: string; share: ParsedShareMessage | null };

export function userBubbleView({
  text = '',
  displayText,
}: Partial<Pick<UserTextMessage, 'text' | 'displayText'>>): UserBubbleView {
  const share = parseShareMessage(text) ?? parseShareMessage(displayText ?? '');
  return { displayText: share?.prompt ?? displayText ?? text, share };
}

export function userTextModel(message: UserTextMessage): UserTextModel {
  const { displayText, share } = userBubbleView(message);
  const replyTo = message.meta?.replyTo?.excerpt ? message.meta.replyTo : null;
  const legacy = replyTo ? null : parseLegacyReplyText(displayText);
  const shownText = withoutHiddenValues(legacy?.body ?? displayText);
  // The instructions of a skill may be pages long.
  const hasSkills = message.displayText?.startsWith('@') && message.text.includes(SKILL_TAG);
  return {
    shownText,
    copyText: share || hasSkills ? shownText : withoutHiddenValues(message.text),
    share,
    reply: replyTo ?? (legacy && { messageId: legacy.messageId, excerpt: legacy.excerpt }),
    startsFolded: shownText.length > USER_TEXT_PRECOLLAPSE_CHARS,
    // A row's own id may be one that the reducer made up.
    cardId: cardIdOfReplyMessage(persistedMessageId(message)) ?? null,
    failedTaskId: failedTaskSessionId(message.text),
  };
}
