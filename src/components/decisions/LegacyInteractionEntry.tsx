/** The requests of a conversation that come without decision cards. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { cardSupportOf, useDecisionDockStore } from '@/attention/decisionDockStore';
import { useSecretPromptClaim } from '@/attention/secretPromptStore';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useUserQuestionClaim } from '@/attention/userQuestionStore';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { onDemand } from '@/components/ui/onDemand';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { useScreenCovered, useScreenInFront } from '@/hooks/useScreenActive';
import { useActiveCallValue } from '@/live/useActiveCall';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { type OpenRequests, useOpenRequests } from './useOpenRequests';

const ConversationDecisions = onDemand(
  async () => (await import('./ConversationDecisions')).ConversationDecisions,
);

/** Keeps the cards of a conversation's machine fresh, and offers what waits without a card. */
export function ConversationInteractionLinks({ sessionId }: { sessionId: string }) {
  const machineId = useSessionMetadata(sessionId)?.machineId;
  useCardMachineSync(machineId);
  const isCovered = useScreenCovered();
  const isUnderCall = useActiveCallValue((call) => call?.minimized === false);
  const isShown = useScreenInFront() && !isCovered && !isUnderCall;
  useUserQuestionClaim(sessionId, isShown);
  useSecretPromptClaim(sessionId, isShown);
  const requests = useOpenRequests(sessionId);
  const support = useDecisionDockStore((state) => cardSupportOf(state, machineId));
  if (requests.count === 0) return null;
  return (
    <View style={chatColumn}>
      {support === 'unsupported' ? (
        <LegacyInteractionEntry sessionId={sessionId} requests={requests} />
      ) : (
        <ConversationDecisions sessionId={sessionId} requests={requests} />
      )}
    </View>
  );
}

/** Shows all requests of a machine that has no cards. */
function LegacyInteractionEntry({ sessionId, requests }: { sessionId: string; requests: OpenRequests }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      {/* What unfolds at the very end is only seen if the list goes on following its end. */}
      <UnfoldingContext value={null}>
        <PlainPressable
          aria-expanded={isOpen}
          onPress={() => setIsOpen(!isOpen)}
          style={styles.entry}
          testID="legacy-requests"
        >
          <Text style={styles.label}>{t('i18nLive.legacyInteraction')}</Text>
        </PlainPressable>
      </UnfoldingContext>
      {isOpen && <ConversationDecisions sessionId={sessionId} requests={requests} />}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  entry: {
    alignSelf: 'flex-start',
    justifyContent: 'center',
    minHeight: ui.control.input,
    marginHorizontal: ui.space[4],
  },
  label: { ...ui.type.secondary, color: theme.colors.ink.textLink },
}));
