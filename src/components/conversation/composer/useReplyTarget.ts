import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { useMessageReplyStore } from '@/components/chat/replies/messageReplyStore';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import {
  legacyQuoteText,
  MESSAGE_REPLY_CAPABILITY,
  type ReplySource,
  replyToOf,
} from '@/sync/transcript/items/replyText';
import type { ReplyTo } from '@/sync/transcript/records/messageMeta';

/** The message that the next one replies to. For a machine that knows no replies it is quoted in the text. */
export function useReplyTarget(
  sessionId: string,
  machineId: string | undefined,
  composer: { currentText: () => string; setText: (text: string) => void; focus: () => void },
) {
  const [replyTo, setReplyTo] = useState<ReplyTo | null>(null);
  // A page beneath may show the same conversation.
  const isInFront = useIsFocused();
  const request = useMessageReplyStore(({ pending }) => isInFront && pending.get(sessionId));
  const isSupported = useDaemonSupports(machineId, MESSAGE_REPLY_CAPABILITY);

  const take = useEffectEvent((source: ReplySource) => {
    useMessageReplyStore.getState().consume(sessionId);
    const target = replyToOf(source);
    if (!target) return;
    if (isSupported) setReplyTo(target);
    else composer.setText(legacyQuoteText(target, composer.currentText()));
    composer.focus();
  });
  useEffect(() => {
    if (request) take(request);
  }, [request]);

  return { replyTo, clearReply: () => setReplyTo(null) };
}
