/** What the user's and the agent's bubbles share: menu, selection, copying and reactions. */
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { runEdit } from '@/hooks/useAction';
import { useCopyFeedback } from '@/hooks/useCopyFeedback';
import { machineReactToMessage } from '@/sync/ops/sessionEdits';
import { useMessageReactionBadges } from '@/sync/transcript/reactions/reactionStore';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { persistedMessageId } from '../list/buildChatRows';
import { useBubbleSelection } from '../selection/useBubbleSelection';
import { REACTION_OVERHANG, ReactionBadges } from './ReactionBadges';
import type { TurnButton } from './TurnActionButton';

const ROOM_FOR_REACTIONS = { marginBottom: REACTION_OVERHANG };

export function useMessageBubble(bubble: {
  side: 'user' | 'agent';
  sessionId: string;
  message: DisplayMessage;
  /** What the bubble shows as text. */
  markdown: string;
  copyText: string;
  copyLabel: string;
  buildEntries: (copy: ContextMenuEntry) => ContextMenuEntry[];
}) {
  const { side, sessionId, message, markdown, copyText, copyLabel, buildEntries } = bubble;
  const recordId = persistedMessageId(message);
  const badges = useMessageReactionBadges(sessionId, recordId);
  const { copied, copy, copyPart } = useCopyFeedback(copyText);
  const menuEntries = () =>
    buildEntries({ key: 'copy', label: copyLabel, icon: 'copy-outline', onSelect: copy });
  const selection = useBubbleSelection({
    owner: message.id,
    markdown,
    copyText,
    buildEntries: menuEntries,
    copy: copyPart,
  });

  const copyButton: TurnButton = {
    key: 'copy',
    label: copyLabel,
    icon: copied ? 'checkmark-outline' : 'copy-outline',
    done: copied,
    onPress: copy,
  };
  return {
    copyButton,
    longPressContext: selection.longPressContext,
    surfaceProps: {
      menuEntries,
      surfaceRef: selection.bubbleRef,
      selectionMode: selection.selecting,
      onLongPress: selection.onLongPress,
      testID: `${side}-bubble`,
    },
    hasReactions: badges.length > 0,
    surfaceStyle: badges.length > 0 && ROOM_FOR_REACTIONS,
    markdownProps: {
      markdown,
      sessionId,
      bubbleOwnsLongPress: selection.enabled,
      inPlaceSelection: selection.selecting,
      initialSelection: selection.initialSelection,
      selectionKey: selection.selectionKey,
      onSelectedTextChange: selection.onSelectedTextChange,
      onSelectionLayout: selection.onSelectionLayout,
      // Measuring every block is of use only to a long press.
      blockLayouts: selection.enabled ? selection.blockLayouts : undefined,
      containerRef: selection.markdownRef,
    },
    reactions: badges.length > 0 && (
      <ReactionBadges
        messageId={recordId}
        badges={badges}
        side={side}
        onToggle={(emoji) => void runEdit(() => machineReactToMessage(sessionId, recordId, emoji, true))}
      />
    ),
  };
}
