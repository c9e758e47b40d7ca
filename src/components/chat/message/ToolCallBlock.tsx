/**
 * A call of a tool: as its card, or as the question that it puts to the user. Updates of the plan are shown elsewhere.
 */
import { View } from 'react-native';
import { InteractionMessageCard } from '@/components/decisions/InteractionMessageCard';
import { ToolView } from '@/components/tools/ToolView';
import { extractMcpUiResourceBlocks } from '@/components/tools/toolText';
import { WobbaCardRow } from '@/components/ui/bubble/WobbaBubble';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { interactionRequestId } from '@/sync/transcript/items/interactionRequests';
import { isRailStateToolMessage } from '@/sync/transcript/items/toolClasses';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { persistedUnitsOf } from '@/sync/transcript/items/toolGroup';
import { answersWithInterface } from '@/sync/transcript/items/toolTraits';
import type { ToolCallMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { useIsCompactDisplay } from '../displayMode';
import { useToolDetails } from '../list/useToolDetails';

type ToolCallBlockProps = { message: ToolCallMessage; metadata: Metadata | null; sessionId: string };

export function ToolCallBlock({ message, metadata, sessionId }: ToolCallBlockProps) {
  const compact = useIsCompactDisplay(sessionId);
  if (isRailStateToolMessage(message)) return null;
  const { id, tool, children } = message;
  const machineId = metadata?.machineId;
  const requestId = interactionRequestId(tool.name, tool.result, machineId);

  if (requestId && machineId) {
    return (
      <InteractionMessageCard
        machineId={machineId}
        requestId={requestId}
        flush={compact}
        sessionId={sessionId}
      />
    );
  }
  const call = answersWithInterface(tool) ? (
    <CallWithInterface message={message} metadata={metadata} sessionId={sessionId} />
  ) : (
    <ToolView tool={tool} metadata={metadata} messages={children} sessionId={sessionId} messageId={id} />
  );
  return compact ? (
    <WobbaCardRow>{call}</WobbaCardRow>
  ) : (
    <View style={{ marginHorizontal: ui.space[2] }}>{call}</View>
  );
}

/** A page of the transcript has only the beginning of a long answer, and no interface can be drawn from that. */
function CallWithInterface({ message, metadata, sessionId }: ToolCallBlockProps) {
  const isCut = extractMcpUiResourceBlocks(message.tool.result).length === 0;
  const { details } = useToolDetails(sessionId, isCut ? persistedUnitsOf([message]) : null);
  const [whole] = mergeToolGroupDetails([message], details);
  const { tool, children } = whole?.kind === 'tool-call' ? whole : message;
  return (
    <ToolView
      tool={tool}
      metadata={metadata}
      messages={children}
      sessionId={sessionId}
      messageId={message.id}
    />
  );
}
