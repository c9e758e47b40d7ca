/** The requests of a conversation that come without decision cards. */
import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { cardSupportOf, useDecisionDockStore } from '@/attention/decisionDockStore';
import {
  type SecretPrompt,
  useSecretPromptClaim,
  useSecretPromptForSession,
} from '@/attention/secretPromptStore';
import { useCardMachineSync } from '@/attention/useCardSync';
import type { UserQuestion } from '@/attention/userQuestion';
import { useUserQuestionClaim, useUserQuestionForSession } from '@/attention/userQuestionStore';
import { chatColumn } from '@/components/chat/chatColumn';
import type { PendingPermission } from '@/components/tools/permission/PermissionRequestCard';
import { onDemand } from '@/components/ui/onDemand';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const ConversationDecisions = onDemand(
  async () => (await import('./ConversationDecisions')).ConversationDecisions,
);

export type OpenRequests = {
  permission: PendingPermission | null;
  secret: SecretPrompt | null;
  question: UserQuestion | null;
};

/** Keeps the cards of a conversation's machine fresh, and offers what waits without a card. */
export function ConversationInteractionLinks({ sessionId }: { sessionId: string }) {
  const machineId = useSessionMetadata(sessionId)?.machineId;
  useCardMachineSync(machineId);
  const isFocused = useIsFocused();
  useUserQuestionClaim(sessionId, isFocused);
  useSecretPromptClaim(sessionId, isFocused);
  const requests = useOpenRequests(sessionId);
  const support = useDecisionDockStore((state) => cardSupportOf(state, machineId));
  if (!requests.permission && !requests.secret && !requests.question) return null;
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

/** A machine without cards has all its requests here. */
function LegacyInteractionEntry({ sessionId, requests }: { sessionId: string; requests: OpenRequests }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <PlainPressable
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={styles.entry}
        testID="legacy-requests"
      >
        <Text style={styles.link}>{t('i18nLive.legacyInteraction')}</Text>
      </PlainPressable>
      {isOpen && <ConversationDecisions sessionId={sessionId} requests={requests} />}
    </>
  );
}

/**
 * The first request of each kind. A permission comes from the session's own state: the transcript may lack its call, or
 * hold a row that was made before the request came.
 */
function useOpenRequests(sessionId: string): OpenRequests {
  const permissions = useStorage((state) => state.sessions.get(sessionId)?.agentState?.requests);
  const [first] = Object.entries(permissions ?? {});
  const secret = useSecretPromptForSession(sessionId);
  const question = useUserQuestionForSession(sessionId);
  return {
    permission: first ? { ...first[1], id: first[0] } : null,
    secret: useHasCard(secret?.id) ? null : secret,
    question: useHasCard(question?.id) ? null : question,
  };
}

/** Whether a card asks the same, and so shows it. */
function useHasCard(requestId: string | undefined): boolean {
  return useDecisionDockStore(
    ({ cards }) =>
      requestId !== undefined &&
      cards.some(
        ({ id, correlationId, status }) => status === 'pending' && [id, correlationId].includes(requestId),
      ),
  );
}

const styles = StyleSheet.create((theme) => ({
  entry: { alignSelf: 'flex-start', paddingVertical: ui.space[2], marginHorizontal: ui.space[4] },
  link: { ...ui.type.secondary, color: theme.colors.textLink },
}));
