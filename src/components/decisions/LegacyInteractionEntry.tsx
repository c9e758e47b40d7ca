/** The requests of a conversation that come without decision cards. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { cardSupportOf, useDecisionDockStore } from '@/attention/decisionDockStore';
import { useSecretPromptClaim } from '@/attention/secretPromptStore';
import { useCardMachineSync } from '@/attention/useCardSync';
import { useUserQuestionClaim } from '@/attention/userQuestionStore';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { onDemand } from '@/components/ui/onDemand';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type OpenRequests, useOpenRequests } from './useOpenRequests';

const ConversationDecisions = onDemand(
  async () => (await import('./ConversationDecisions')).ConversationDecisions,
);

/** Keeps the cards of a conversation's machine fresh, and offers what waits without a card. */
export function ConversationInteractionLinks({ sessionId }: { sessionId: string }) {
  const machineId = useSessionMetadata(sessionId)?.machineId;
  useCardMachineSync(machineId);
  const isInFront = useScreenInFront();
  useUserQuestionClaim(sessionId, isInFront);
  useSecretPromptClaim(sessionId, isInFront);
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
        <DisclosureRow
          label={t('i18nLive.legacyInteraction')}
          isOpen={isOpen}
          onPress={() => setIsOpen(!isOpen)}
          style={styles.entry}
          labelStyle={styles.label}
          labelLines={2}
          testID="legacy-requests"
        />
      </UnfoldingContext>
      {isOpen && <ConversationDecisions sessionId={sessionId} requests={requests} />}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  entry: { alignSelf: 'flex-start', minHeight: ui.control.input, marginHorizontal: ui.space[2] },
  label: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.ink.textLink },
}));
