/** Which persona and which thread raised a card, and why. Also the machine, if the sidebar names another. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { handoffSourceFor, humanThreadName, sourceLineFor } from '@/attention/cardSource';
import type { DecisionCard } from '@/attention/decisionCard';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useOtherMachineName } from '@/hooks/useOtherMachineName';
import { threadTitleFromText } from '@/sync/personas/texts/threadTitle';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { isUntitledChatSentinel } from '@/sync/session/untitledChat';
import { useStorage } from '@/sync/store/storage';
import { threadDisplayTitle } from '@/sync/tasks/taskTitles';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';

export function SourceLine({ card }: { card: DecisionCard }) {
  const machineName = useOtherMachineName(card.sourceMachineId ?? undefined);
  return (
    <>
      <Source card={card} />
      {machineName && <Text style={dockStyles.hint}>{machineName}</Text>}
    </>
  );
}

function Source({ card }: { card: DecisionCard }) {
  const threadName = useThreadName(card.sessionId);
  const persona = useWobbaForMainThread(card.wobbaId);
  const source = handoffSourceFor(card, persona?.name ?? null, threadName);
  if (source) {
    return (
      <View style={styles.source}>
        <Text numberOfLines={1} style={dockStyles.sourceLead}>
          {revealHidden(source.lead)}
        </Text>
        {source.thread !== null && (
          <Text numberOfLines={1} style={dockStyles.hint}>
            {revealHidden(source.thread)}
          </Text>
        )}
      </View>
    );
  }
  const line = sourceLineFor(card, threadName);
  return line ? (
    <Text numberOfLines={2} style={dockStyles.hint}>
      {revealHidden(line)}
    </Text>
  ) : null;
}

/** The name that the persona gives the thread, or else the conversation's own. */
function useThreadName(sessionId: string | null): string | null {
  const ofPersona = useWobbaStore(({ threadsByWobba }) => {
    const thread = [...threadsByWobba.values()].flat().find(({ threadId }) => threadId === sessionId);
    return thread ? threadDisplayTitle(thread, threadTitleFromText) : null;
  });
  const ofSession = useStorage(({ sessions }) => sessions.get(sessionId ?? '')?.metadata?.name);
  return (
    humanThreadName(ofPersona) ?? (isUntitledChatSentinel(ofSession) ? null : humanThreadName(ofSession))
  );
}

const styles = StyleSheet.create({
  source: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[2] },
});
