import { useEffect, useEffectEvent } from 'react';
import { useMessageReplyStore } from '@/components/chat/replies/messageReplyStore';
import type { SessionComposer } from '@/components/drafts/composerStore';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import {
  legacyQuoteText,
  MESSAGE_REPLY_CAPABILITY,
  type ReplySource,
  replyToOf,
} from '@/sync/transcript/items/replyText';

/**
 * Applies the user's choice of a message to reply to. If the machine doesn't support replies, the text quotes the
 * message.
 */
export function useReplyTarget(
  composer: SessionComposer,
  machineId: string | undefined,
  focus: () => void,
): void {
  // A page below this one may show the same conversation.
  const isInFront = useScreenInFront();
  const request = useMessageReplyStore(({ pending }) => isInFront && pending.get(composer.sessionId));
  const isSupported = useDaemonSupports(machineId, MESSAGE_REPLY_CAPABILITY);

  const take = useEffectEvent((source: ReplySource) => {
    useMessageReplyStore.getState().consume(composer.sessionId);
    const target = replyToOf(source);
    if (!target) return;
    if (isSupported) composer.replyTo(target);
    else composer.write(legacyQuoteText(target, composer.content().text));
    focus();
  });
  useEffect(() => {
    if (request) take(request);
  }, [request]);
}
