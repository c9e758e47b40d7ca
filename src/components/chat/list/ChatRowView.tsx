/** One row of the chat list, by its kind. */
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { RowVisibilityContext } from '@/components/media/rowVisibilityContext';
import type { RowVisibilityStore } from '@/components/media/rowVisibilityStore';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { isRailStateToolMessage } from '@/sync/transcript/items/toolClasses';
import { isToolImageStrip, type ToolGroupItem } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { ToolImageStripView } from '../images/ToolImageStripView';
import { LiveTail } from '../live/LiveTail';
import { WhenSettled } from '../live/WhenSettled';
import { MessageView } from '../message/MessageView';
import type { MessageViewProps } from '../message/turnActions';
import { useArticle } from '../speaker';
import { isToolGroupItem } from './buildChatRows';
import { type ChatRow, isInheritedDividerItem, isLiveTailSentinel } from './chatRows';
import { InheritedHistoryDivider } from './InheritedHistory';
import { RowBoundary } from './RowBoundary';
import { ToolGroupDetails, ToolGroupHeader } from './ToolGroupRow';
import type { RowActions } from './useChatListActions';
import type { GroupViews } from './useCollapseBar';

/** Each prop is a plain value or keeps its identity, so that a change of one row renders no other. */
type ChatRowViewProps = {
  row: ChatRow;
  sessionId: string;
  metadata: Metadata | null;
  visibility: RowVisibilityStore;
  /** Null for inherited history. */
  actions: RowActions | null;
  endsTurn: boolean;
  /** The row's fork or resend is running. */
  isPending: boolean;
  isHighlighted: boolean;
  isExpanded: boolean;
  onToggle: (group: ToolGroupItem, isExpanded: boolean) => void;
  groupViews: GroupViews;
};

export const ChatRowView = memo(function ChatRowView(props: ChatRowViewProps) {
  const { row, sessionId } = props;
  const content = (
    <RowBoundary content={row}>
      <RowContent {...props} />
    </RowBoundary>
  );
  return isLiveTailSentinel(row) ? content : <WhenSettled sessionId={sessionId}>{content}</WhenSettled>;
});

function RowContent(props: ChatRowViewProps) {
  const { row, sessionId, metadata, visibility, isHighlighted, isExpanded, onToggle, groupViews } = props;
  // Messages are articles of their own, since some of them show nothing.
  const article = useArticle('agent', row.createdAt);
  if (isInheritedDividerItem(row)) return <InheritedHistoryDivider />;
  if (isLiveTailSentinel(row)) return <LiveTail sessionId={sessionId} metadata={metadata} />;

  if (isToolGroupItem(row)) {
    const note = (views: Map<string, View>) => (view: View | null) => {
      if (view) views.set(row.id, view);
      else views.delete(row.id);
    };
    return (
      <View ref={note(groupViews.rows)} collapsable={false} {...article}>
        <ToolGroupHeader
          ref={note(groupViews.headers)}
          group={row}
          expanded={isExpanded}
          onToggle={() => onToggle(row, isExpanded)}
        />
        {isExpanded && <ToolGroupDetails group={row} sessionId={sessionId} metadata={metadata} />}
      </View>
    );
  }

  if (isToolImageStrip(row)) {
    return (
      <VisibleRow store={visibility} rowId={row.id}>
        <View {...article}>
          <ToolImageStripView strip={row} sessionId={sessionId} />
        </View>
      </VisibleRow>
    );
  }
  const isCall = row.kind === 'tool-call' && !isRailStateToolMessage(row);
  return (
    <VisibleRow store={visibility} rowId={row.id}>
      <View {...(isCall && article)} style={[styles.frame, isHighlighted && styles.highlighted]}>
        <MessageView message={row} metadata={metadata} sessionId={sessionId} {...offersOf(row, props)} />
      </View>
    </VisibleRow>
  );
}

export function VisibleRow({
  store,
  rowId,
  children,
}: {
  store: RowVisibilityStore;
  rowId: string;
  children: ReactNode;
}) {
  return <RowVisibilityContext value={{ store, rowId }}>{children}</RowVisibilityContext>;
}

function offersOf(
  message: DisplayMessage,
  { actions, endsTurn, isPending: pending }: ChatRowViewProps,
): Partial<MessageViewProps> {
  if (!actions) return {};
  const { fork, resend, pluginActions } = actions;
  if (message.kind === 'user-text' && resend) {
    return { userTurnBranchAction: { pending, onSubmit: (text) => resend(message, text) } };
  }
  if (message.kind === 'agent-text' && endsTurn) {
    return {
      turnForkAction: { pending, onPress: () => fork(message) },
      turnPluginActions: pluginActions(message),
    };
  }
  return {};
}

const styles = StyleSheet.create((theme) => ({
  frame: {
    ...chatColumn,
    borderRadius: ui.radius.control,
  },
  highlighted: {
    // The space above the row is its neighbour's: the colour reaches into it without moving the text.
    marginTop: -ui.space[2],
    paddingTop: ui.space[2],
    backgroundColor: theme.colors.accent.subtle,
  },
}));
