/** One message of a transcript. */
import { memo, type ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { AgentEventBlock } from './AgentEventBlock';
import { AgentTextBlock } from './AgentTextBlock';
import { ToolCallBlock } from './ToolCallBlock';
import { type MessageViewProps, sameMessageViewProps } from './turnActions';
import { UserTextOrThreadReport } from './UserTextOrThreadReport';

export const MessageView = memo(function MessageView(props: MessageViewProps) {
  return (
    <MessageColumn>
      {/* The key resets the state when the row gets another message, such as an open editor. */}
      <RenderBlock key={props.message.id} {...props} />
    </MessageColumn>
  );
}, sameMessageViewProps);

/** The centred reading column, in which every row of a transcript stands. */
function MessageColumn({ children }: { children: ReactNode }) {
  return (
    <View style={styles.row} renderToHardwareTextureAndroid={Platform.OS === 'android'}>
      <View style={styles.column}>{children}</View>
    </View>
  );
}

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

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center' },
  column: { flexGrow: 1, flexBasis: 0, minWidth: 0, maxWidth: ui.content.reading },
});
