/** The requests of a conversation that have no card, each with its answers and a way to answer in words. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PermissionRequestCard } from '@/components/tools/permission/PermissionRequestCard';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { ui } from '@/theme/sizeTokens';
import { QuoteCardButton } from './QuoteCardButton';
import { SecretPromptCard } from './secret/SecretPromptCard';
import { UserQuestionCard } from './UserQuestionCard';
import type { OpenRequests } from './useOpenRequests';

type ConversationDecisionsProps = { sessionId: string; requests: OpenRequests };

export function ConversationDecisions({
  sessionId,
  requests: { permission, secret, question },
}: ConversationDecisionsProps) {
  const metadata = useSessionMetadata(sessionId);
  return (
    <View style={styles.requests}>
      {permission && (
        <View>
          <PermissionRequestCard
            key={permission.id}
            sessionId={sessionId}
            metadata={metadata}
            pendingPermission={permission}
          />
          <View style={styles.quote}>
            <QuoteCardButton
              sessionId={sessionId}
              cardId={permission.id}
              live="permission"
              label={permission.tool}
            />
          </View>
        </View>
      )}
      {secret && (
        <View>
          <SecretPromptCard prompt={secret} />
          <View style={styles.quote}>
            <QuoteCardButton sessionId={sessionId} cardId={secret.id} live="secret" label={secret.label} />
          </View>
        </View>
      )}
      {question && (
        <UserQuestionCard question={question}>
          <View style={styles.quote}>
            <QuoteCardButton
              sessionId={sessionId}
              cardId={question.id}
              live="question"
              label={question.questions[0]?.question}
            />
          </View>
        </UserQuestionCard>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  requests: { paddingHorizontal: ui.space[4] },
  quote: { alignItems: 'flex-end' },
});
