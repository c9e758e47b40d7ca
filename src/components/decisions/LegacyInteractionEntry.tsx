import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useCardMachineSync } from '@/attention/useCardSync';
import { chatColumn } from '@/components/chat/chatColumn';
import { onDemand } from '@/components/ui/onDemand';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { QuoteCardButton } from './QuoteCardButton';

const PermissionRequestCard = onDemand(() =>
  import('@/components/tools/permission/PermissionRequestCard').then(
    (module) => module.PermissionRequestCard,
  ),
);

/** Keeps the cards of a conversation's machine fresh, and shows the first of the requests that wait for permission. */
export function ConversationInteractionLinks({ sessionId }: { sessionId: string }) {
  const metadata = useSessionMetadata(sessionId);
  useCardMachineSync(metadata?.machineId);
  // STAND-IN: the request belongs into the dock above the composer. It comes from the session's own state, since the
  // transcript may lack its call, or hold a row that was made before the request came.
  const requests = useStorage((state) => state.sessions.get(sessionId)?.agentState?.requests);
  const [first] = Object.entries(requests ?? {});
  if (!first) return null;
  const [id, request] = first;
  return (
    <View style={chatColumn}>
      <PermissionRequestCard
        key={id}
        sessionId={sessionId}
        metadata={metadata}
        pendingPermission={{ ...request, id }}
        variant="card"
      />
      <View style={styles.quote}>
        <QuoteCardButton sessionId={sessionId} cardId={id} live="permission" label={request.tool} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ quote: { alignItems: 'flex-end' } });
