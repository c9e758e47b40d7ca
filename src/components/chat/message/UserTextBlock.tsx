/** A message of the user: as a bubble, as what a voice call left, or in the editor. */
import { use, useState } from 'react';
import { cardIdOfReplyMessage } from '@/attention/cardReplyPlan';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { useIsMounted } from '@/hooks/useIsMounted';
import { parseCallRecord, parsePhoneDelegationWithCall } from '@/sync/personas/texts/callRecords';
import { keepEdit, keepMessageEdit, messageEditOf } from '@/sync/submissions/transcriptEdits';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { lacksHiddenValues } from '@/utils/hiddenValues';
import { CallRecordBubble, PhoneInstructionsBubble } from './CallBubbles';
import { ownWords } from './ownWords';
import type { UserTurnBranchAction } from './turnActions';
import { UserTextBubble } from './UserTextBubble';
import { UserTextEditor } from './UserTextEditor';

export type UserTextBlockProps = {
  message: UserTextMessage;
  sessionId: string;
  branchAction?: UserTurnBranchAction;
};

export function UserTextBlock({ message, sessionId, branchAction }: UserTextBlockProps) {
  const messageId = message.realID || message.id;
  const [editing, setEditing] = useState(() => {
    const kept = messageEditOf(sessionId, messageId);
    // These words were sent, but the app was reloaded before it could delete the stored edit.
    return !kept?.hasFocus && kept?.text.trim() === ownWords(message) ? null : kept;
  });
  const [regainsFocus, setRegainsFocus] = useState(false);
  const isMounted = useIsMounted();
  // The editor is taller than the message: a list that follows its end would push the text out of sight.
  const noteUnfolding = use(UnfoldingContext);
  const edit = (text: string) => {
    noteUnfolding?.(true);
    const begun = { text, hasFocus: true };
    keepMessageEdit(sessionId, messageId, begun);
    setEditing(begun);
  };

  // Nothing can be sent again in a conversation that has ended since.
  if (editing && branchAction) {
    const forget = () => keepMessageEdit(sessionId, messageId, null);
    const close = () => {
      noteUnfolding?.();
      setEditing(null);
      setRegainsFocus(lastInputModality() === 'keyboard');
    };
    const send = async (text: string) => {
      close();
      // The device keeps the text for now, since a reload may come first.
      keepEdit(sessionId, messageId, null);
      const outcome = await branchAction.onSubmit(text);
      forget();
      // If this message has given way to a new one, that has the words, also when it could not be sent.
      const isReplaced = outcome === 'failed' && !isMounted.current;
      // The edit is not lost if the user cancels at the confirmation.
      if (outcome !== 'sent' && !isReplaced) edit(text);
    };
    return (
      <UserTextEditor
        initial={editing}
        onChange={(edit) => {
          keepMessageEdit(sessionId, messageId, edit);
          // The editor was there already when the conversation opened at its end.
          if (edit.hasFocus) noteUnfolding?.(true);
        }}
        onSend={send}
        onCancel={() => {
          forget();
          close();
        }}
      />
    );
  }

  const record = parseCallRecord(message.text);
  if (record) return <CallRecordBubble record={record} />;
  const delegation = parsePhoneDelegationWithCall(message.text);
  if (delegation) return <PhoneInstructionsBubble delegation={delegation} sessionId={sessionId} />;

  // An answer to a card has its own "Retry": sent again, it would be a message, and the agent would go on waiting.
  const answersCard = message.meta?.deliveryState && cardIdOfReplyMessage(messageId);
  const isOffered = !answersCard && !lacksHiddenValues(message.text);
  const branch =
    isOffered && branchAction
      ? {
          pending: branchAction.pending,
          regainsFocus,
          edit: () => edit(ownWords(message)),
          resend: () => void branchAction.onSubmit(ownWords(message)),
        }
      : undefined;
  return <UserTextBubble message={message} sessionId={sessionId} branch={branch} />;
}
