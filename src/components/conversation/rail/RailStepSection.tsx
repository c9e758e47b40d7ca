/**
 * The current step of a persona, and a summary of its work since the user's last message. Hidden while the persona is
 * idle or waits for the user.
 */
import { StyleSheet } from 'react-native-unistyles';
import { useWaitsForUser } from '@/components/decisions/useWaitsForUser';
import { Text } from '@/components/ui/Text';
import {
  nextWobbaProgress,
  type WobbaSessionState,
  wobbaProgressLines,
} from '@/sync/personas/activity/progressLine';
import { resolveSessionRuntimeState } from '@/sync/session/runtimeState';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import { useSessionTodos } from '@/sync/store/transcriptHooks';
import { ui } from '@/theme/sizeTokens';
import { Section } from './RailSection';

export function RailStepSection({ sessionId }: { sessionId: string }) {
  const isWorking = useStorage(({ sessions }) => {
    const session = sessions.get(sessionId);
    return !!session && resolveSessionRuntimeState(session).isBusy;
  });
  // A question or a card leaves the agent's turn running.
  const waitsForUser = useWaitsForUser(sessionId);
  return isWorking && !waitsForUser && <CurrentStep sessionId={sessionId} />;
}

function CurrentStep({ sessionId }: { sessionId: string }) {
  const messages = useStorage(
    ({ sessionMessages }) => sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES,
  );
  const thinkingStatus = useStorage(({ sessions }) => sessions.get(sessionId)?.thinkingStatus);
  // Selects only whether the persona is thinking, since the thoughts themselves change many times a second.
  const streamingThinking = useStorage(({ sessionLiveStream }) => {
    const stream = sessionLiveStream.get(sessionId);
    return !!stream?.thinking && !stream.text;
  });
  const todo = useSessionTodos(sessionId)?.find(({ status }) => status === 'in_progress');
  const state: WobbaSessionState = { thinkingStatus, streamingThinking, inProgressTodo: todo?.content };
  const { step, summary } = wobbaProgressLines(nextWobbaProgress(null, messages), state);
  return (
    <Section title={step} icon="pulse-outline" testID="session-rail-step">
      {summary && <Text style={styles.summary}>{summary}</Text>}
    </Section>
  );
}

const styles = StyleSheet.create((theme) => ({
  summary: { ...ui.type.label, color: theme.colors.textSecondary },
}));
