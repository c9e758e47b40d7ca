/**
 * What agents ask of the user in all conversations, and under which persona it waits. Whatever counts or lists open
 * requests reads them here.
 */
import { create } from 'zustand';
import { lineageWobbaOf, wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import type { AgentState } from '@/sync/session/agentState';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { rememberLast } from '@/utils/remember';
import { isOfMachine, machineOfSession } from './answerTarget';
import { CARD_KINDS } from './cardKinds';
import type { DecisionCard } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import type { SecretPrompt } from './secretPrompt';
import { secretPromptStore } from './secretPromptStore';
import type { UserQuestion } from './userQuestion';
import { userQuestionStore } from './userQuestionStore';

type Permission = NonNullable<AgentState['requests']>[string] & { id: string };

export type OpenRequest = { sessionId: string; machineId: string | null } & (
  | { kind: 'permission'; request: Permission }
  | { kind: 'secret'; request: SecretPrompt }
  | { kind: 'question'; request: UserQuestion }
);

type OpenRequests = {
  /** Those that no decision card shows, the oldest of each kind first. */
  requests: readonly OpenRequest[];
  /** The conversations in which agents ask, with the main conversation of their persona. */
  threads: readonly { sessionId: string; mainThreadId: string }[];
  /** The conversations in which something holds the agent up until the user answers. */
  waiting: readonly string[];
};

const derive = rememberLast(openRequestsOf);

export const useOpenRequestStore = create<OpenRequests>(deriveCurrent);

function deriveCurrent(): OpenRequests {
  const { wobbas, threadsByWobba, machineId } = useWobbaStore.getState();
  return derive(
    storage.getState().sessions,
    userQuestionStore.getState().questions,
    secretPromptStore.getState().prompts,
    useDecisionDockStore.getState().cards,
    wobbas,
    threadsByWobba,
    machineId,
  );
}

for (const store of [storage, userQuestionStore, secretPromptStore, useDecisionDockStore, useWobbaStore]) {
  store.subscribe(() => {
    const current = deriveCurrent();
    if (current !== useOpenRequestStore.getState()) useOpenRequestStore.setState(current, true);
  });
}

function openRequestsOf(
  sessions: StorageState['sessions'],
  questions: readonly UserQuestion[],
  secrets: readonly SecretPrompt[],
  cards: readonly DecisionCard[],
  wobbas: WobbaStoreState['wobbas'],
  threadsByWobba: WobbaStoreState['threadsByWobba'],
  personaMachineId: string,
): OpenRequests {
  const requests: OpenRequest[] = [];
  // A permission comes from the session's own state: the transcript may lack its call, or hold a row that was made
  // before the request came.
  for (const { id: sessionId, agentState, metadata } of sessions.values()) {
    for (const [id, request] of Object.entries(agentState?.requests ?? {})) {
      const machineId = metadata?.machineId ?? null;
      requests.push({ kind: 'permission', sessionId, machineId, request: { ...request, id } });
    }
  }
  const shownByCard = new Set(
    cards.flatMap(({ id, correlationId, status }) => (status === 'pending' ? [id, correlationId] : [])),
  );
  const asked = [
    ...secrets.flatMap((request) => (request.embedded ? [] : { kind: 'secret' as const, request })),
    ...questions.map((request) => ({ kind: 'question' as const, request })),
  ].sort((a, b) => a.request.createdAt - b.request.createdAt);
  for (const entry of asked) {
    const { id, sessionId, machineId } = entry.request;
    const ownMachineId = machineOfSession({ sessions }, sessionId);
    if (!sessionId || shownByCard.has(id) || !isOfMachine(entry.request, ownMachineId)) continue;
    requests.push({ ...entry, sessionId, machineId: machineId ?? ownMachineId ?? null });
  }

  const mainThreadOf = (sessionId: string) => {
    const wobba =
      wobbaOfConversation(sessionId, wobbas) ?? lineageWobbaOf(sessionId, wobbas, threadsByWobba, sessions);
    if (wobba) return wobba.mainThreadId;
    // The default persona lists the conversations that belong to none.
    const isListed = machineOfSession({ sessions }, sessionId) === personaMachineId;
    return isListed ? wobbas.find(({ isDefault }) => isDefault)?.mainThreadId : undefined;
  };
  const asking = new Set([
    ...requests.map(({ sessionId }) => sessionId),
    // Other cards name their persona.
    ...cards.flatMap(({ wobbaId, sessionId }) => (wobbaId ? [] : (sessionId ?? []))),
  ]);
  const threads = [...asking].flatMap((sessionId) => {
    const mainThreadId = mainThreadOf(sessionId);
    return mainThreadId && mainThreadId !== sessionId ? [{ sessionId, mainThreadId }] : [];
  });
  const heldUpByCard = cards.filter(
    ({ kind, status, later, parked }) => CARD_KINDS[kind].waits && status === 'pending' && !later && !parked,
  );
  const waiting = [...requests, ...heldUpByCard].flatMap(({ sessionId }) => sessionId ?? []);
  return { requests, threads, waiting: [...new Set(waiting)] };
}
