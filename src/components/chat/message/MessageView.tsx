/** One message of a transcript. */
import { memo } from 'react';
import { AgentEventBlock } from './AgentEventBlock';
import { AgentTextBlock } from './AgentTextBlock';
import { MessageColumn } from './MessageColumn';
import { ToolCallBlock } from './ToolCallBlock';
import { type MessageViewProps, sameMessageViewProps } from './turnActions';
import { UserTextOrThreadReport } from './UserTextOrThreadReport';

export const MessageView = memo(function MessageView(props: MessageViewProps) {
  return (
    <MessageColumn>
      {/* A row that is given another message keeps nothing of the last: no open editor, no "copied". */}
      <RenderBlock key={props.message.id} {...props} />
    </MessageColumn>
  );
}, sameMessageViewProps);

function RenderBlock({
  message,
  metadata,
  sessionId,
  turnForkAction,
  turnPluginActions,
  userTurnBranchAction,
}: MessageViewProps) {
  const { kind } = message;
  switch (kind) {
    case 'user-text':
      return (
        <UserTextOrThreadReport message={message} sessionId={sessionId} branchAction={userTurnBranchAction} />
      );
    case 'agent-text':
      return (
        <AgentTextBlock
          message={message}
          sessionId={sessionId}
          forkAction={turnForkAction}
          pluginActions={turnPluginActions}
        />
      );
    case 'tool-call':
      return <ToolCallBlock message={message} metadata={metadata} sessionId={sessionId} />;
    case 'agent-event':
      return <AgentEventBlock event={message.event} />;
    default:
      throw new Error(`Unknown message kind: ${kind satisfies never}`);
  }
}
