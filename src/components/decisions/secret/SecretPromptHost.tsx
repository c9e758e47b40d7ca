/** Keeps the list of requested secrets fresh, and announces once those that no view shows. Draws nothing. */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import {
  planSecretNotices,
  promptNoticeKey,
  type SecretNoticeGroup,
  secretNoticeText,
} from '@/attention/secretNotices';
import {
  parseSecretPrompt,
  promptOwnerSession,
  promptRequestId,
  type SecretPrompt,
} from '@/attention/secretPrompt';
import { refreshSecretPrompts, secretListRefresh } from '@/attention/secretPromptOperations';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { openRequest } from '@/components/navigation/openRequest';
import { showActionToast } from '@/components/ui/toast/toast';
import { setMinimized } from '@/live/activeCall';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { machineInWords } from '@/sync/machines/machineInWords';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { wobbaOwningMainSegment } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { useNotices } from '../useNotices';
import { useRequestRouting } from '../useRequestRouting';
import { PENDING_SCOPE, useWobbaInScope, type WobbaScope } from './useWobbaInScope';

export function SecretPromptHost() {
  useRequestRouting(secretPromptStore.getState().setRouting, refreshSecretPrompts);
  useEffect(() => {
    const ends = [
      subscribeAppEvent('norvo:secret-prompt-updated', applyEvent),
      subscribeAppEvent('norvo:card-updated', (event) => {
        if (isSecretCardEvent(event)) secretListRefresh.invalidate();
      }),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);
  useAnnouncements(useWobbaInScope());
  return null;
}

function applyEvent(event: unknown): void {
  const { action, prompt } = asJsonObject(event);
  secretPromptStore
    .getState()
    .applyEvent(typeof action === 'string' ? action : '', parseSecretPrompt(prompt));
}

export function isSecretCardEvent(event: unknown): boolean {
  const { kind, facts } = asJsonObject(asJsonObject(event).card);
  const isSecretFact = (fact: unknown) => isJsonObject(fact) && fact.kind === 'secret';
  return kind === 'secret' || (Array.isArray(facts) && facts.some(isSecretFact));
}

function useAnnouncements(scope: WobbaScope): void {
  const prompts = useStore(secretPromptStore, (state) => state.prompts);
  const claims = useStore(secretPromptStore, (state) => state.claims);
  const { announced, visibleRequests, markAnnounced, forgetAnnounced } = useStore(secretAttentionStore);
  const cards = useDecisionDockStore((state) => state.cards);
  const machineId = useWobbaMachineId();
  const requestIdOf = (prompt: SecretPrompt) =>
    promptRequestId(
      prompt,
      (promptId) =>
        cards.find(
          ({ correlationId, sourceMachineId }) =>
            correlationId === promptId && sourceMachineId === prompt.machineId,
        )?.id ?? null,
    );
  const next = () => {
    if (scope === PENDING_SCOPE) return undefined;
    const { groups, seen } = planSecretNotices(promptsInScope(prompts, scope, machineId), {
      announced,
      claims,
      visibleRequests,
      requestIdOf,
    });
    const unannounced = new Set(groups.flatMap(({ fresh }) => fresh.map(promptNoticeKey)));
    markAnnounced(seen.filter((key) => !unannounced.has(key)));
    return groups[0];
  };
  useNotices<SecretNoticeGroup>({
    next,
    isOpen: (shown) => shown.prompts.some(({ id }) => prompts.some((prompt) => prompt.id === id)),
    setAnnounced: ({ fresh }, isAnnounced) =>
      (isAnnounced ? markAnnounced : forgetAnnounced)(fresh.map(promptNoticeKey)),
    show: (group) => announce(group, requestIdOf, scope),
  });
}

/** The secrets of other personas wait in the sidebar, which lists only those of one machine. */
function promptsInScope(
  prompts: readonly SecretPrompt[],
  scope: string | null,
  machineId: string,
): readonly SecretPrompt[] {
  if (scope === null) return prompts;
  const ids = new Set<string | null>(scope.split(','));
  return prompts.filter(
    (prompt) =>
      isOfOtherMachine(prompt, machineId) || ids.has(promptOwnerSession(prompt)) || ids.has(prompt.sessionId),
  );
}

function isOfOtherMachine({ machineId }: SecretPrompt, listedMachineId: string): boolean {
  return !!machineId && !!listedMachineId && machineId !== listedMachineId;
}

function announce(
  { prompts }: SecretNoticeGroup,
  requestIdOf: (prompt: SecretPrompt) => string | null,
  scope: WobbaScope,
): () => boolean {
  const [first] = prompts;
  if (!first) return () => false;
  const { wobbas, machineId } = useWobbaStore.getState();
  const isElsewhere = isOfOtherMachine(first, machineId);
  const ownerSessionId = promptOwnerSession(first);
  const requestId = requestIdOf(first);
  const wobba = isElsewhere
    ? null
    : (wobbaById(wobbas, first.wobbaId) ?? wobbaOwningMainSegment(wobbas, ownerSessionId));
  const { title, message } = secretNoticeText(prompts, wobba?.name ?? null);
  const machine = isElsewhere && machineInWords(storage.getState(), first.machineId);
  return showActionToast({
    title,
    message: [message, machine].filter(Boolean).join('\n'),
    icon: 'key-outline',
    position: scope === null ? 'top' : 'bottom',
    actionLabel: t(ownerSessionId || requestId ? 'i18nLive.enterSecret' : 'i18nLive.gotIt'),
    onAction: () => {
      // The screen of a call would cover the request.
      if (ownerSessionId || requestId) setMinimized(true);
      openRequest({ machineId: first.machineId, ownerSessionId, requestId, promptId: first.id });
    },
    testID: 'secret-prompt-notice',
  });
}
