/** What waits for the user in a conversation without a decision card. */
import { useShallow } from 'zustand/react/shallow';
import { isOfMachine, machineOfSession } from '@/attention/answerTarget';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { useSecretPromptsForSession } from '@/attention/secretPromptStore';
import type { UserQuestion } from '@/attention/userQuestion';
import { useUserQuestionsForSession } from '@/attention/userQuestionStore';
import type { PendingPermission } from '@/components/tools/permission/PermissionRequestCard';
import { useStorage } from '@/sync/store/storage';

/** The first one of each kind. */
export type OpenRequests = {
  permission: PendingPermission | null;
  secret: SecretPrompt | null;
  question: UserQuestion | null;
  count: number;
};

/**
 * A permission comes from the session's own state: the transcript may lack its call, or hold a row that was made before
 * the request came.
 */
export function useOpenRequests(sessionId: string): OpenRequests {
  const permissions = Object.entries(
    useStorage(({ sessions }) => sessions.get(sessionId)?.agentState?.requests) ?? {},
  );
  const machineId = useStorage((state) => machineOfSession(state, sessionId));
  const isOwn = (request: SecretPrompt | UserQuestion) => isOfMachine(request, machineId);
  const secrets = useWithoutCard(useSecretPromptsForSession(sessionId)).filter(isOwn);
  const questions = useWithoutCard(useUserQuestionsForSession(sessionId)).filter(isOwn);
  const [first] = permissions;
  return {
    permission: first ? { ...first[1], id: first[0] } : null,
    secret: secrets[0] ?? null,
    question: questions[0] ?? null,
    count: permissions.length + secrets.length + questions.length,
  };
}

/** Leaves out the requests that a decision card shows already. */
function useWithoutCard<Request extends { id: string }>(requests: readonly Request[]): readonly Request[] {
  return useDecisionDockStore(
    useShallow(({ cards }) =>
      requests.filter(
        (request) =>
          !cards.some(
            ({ id, correlationId, status }) =>
              status === 'pending' && (id === request.id || correlationId === request.id),
          ),
      ),
    ),
  );
}
