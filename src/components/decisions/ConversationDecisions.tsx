/** The requests of a conversation that have no card, each with its answers and a way to answer in words. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PermissionRequestCard } from '@/components/tools/permission/PermissionRequestCard';
import { pendingCall, toolDisplay } from '@/components/tools/permission/permissionDetails';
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
    <>
      {permission && (
        <View>
          <PermissionRequestCard
            key={permission.id}
            sessionId={sessionId}
            metadata={metadata}
            pendingPermission={permission}
            variant="card"
          />
          <View style={styles.quote}>
            <QuoteCardButton
              sessionId={sessionId}
              cardId={permission.id}
              live="permission"
              label={toolDisplay(pendingCall(permission.tool, permission.arguments), metadata)}
            />
          </View>
        </View>
      )}
      {secret && (
        <View>
          <SecretPromptCard prompt={secret} variant="card" />
          <View style={styles.quote}>
            <QuoteCardButton sessionId={sessionId} cardId={secret.id} live="secret" label={secret.label} />
          </View>
        </View>
      )}
      {question && (
        <UserQuestionCard question={question} variant="card">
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
    </>
  );
}

const styles = StyleSheet.create({ quote: { alignItems: 'flex-end', paddingHorizontal: ui.space[4] } });
