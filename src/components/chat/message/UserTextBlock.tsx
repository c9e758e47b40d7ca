/** A message of the user: as a bubble, as what a voice call left, or in the editor. */
import { use, useState } from 'react';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { parseCallRecord, parsePhoneDelegationWithCall } from '@/sync/personas/texts/callRecords';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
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
  const [editing, setEditing] = useState<string | null>(null);
  const [regainsFocus, setRegainsFocus] = useState(false);
  // The editor is taller than the message: a list that follows its end would push the text out of sight.
  const noteUnfolding = use(UnfoldingContext);
  const edit = (text: string) => {
    noteUnfolding?.(true);
    setEditing(text);
  };

  if (editing !== null) {
    const leave = () => {
      noteUnfolding?.();
      setEditing(null);
      setRegainsFocus(lastInputModality() === 'keyboard');
    };
    const send = async (edited: string) => {
      leave();
      // The edit is not lost if the user cancels at the confirmation.
      if ((await branchAction?.onSubmit(edited)) !== 'sent') edit(edited);
    };
    return <UserTextEditor initialText={editing} onSend={send} onCancel={leave} />;
  }

  const record = parseCallRecord(message.text);
  if (record) return <CallRecordBubble record={record} />;
  const delegation = parsePhoneDelegationWithCall(message.text);
  if (delegation) return <PhoneInstructionsBubble delegation={delegation} sessionId={sessionId} />;

  const branch = branchAction && {
    pending: branchAction.pending,
    regainsFocus,
    edit: () => edit(ownWords(message)),
    resend: () => {
      if (message.text.trim()) void branchAction.onSubmit(ownWords(message));
    },
  };
  return <UserTextBubble message={message} sessionId={sessionId} branch={branch} />;
}
