/** Keeps the list of requested secrets fresh, and announces once those that no view shows. Draws nothing. */
import { useEffect, useRef } from 'react';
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
import { useOverlayActive } from '@/components/ui/sheet/overlayStore';
import { showActionToast } from '@/components/ui/toast/toast';
import { useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { machineInWords } from '@/sync/machines/machineInWords';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { wobbaOwningMainSegment } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { useRequestRouting } from '../useRequestRouting';
import { PENDING_SCOPE, useWobbaInScope, type WobbaScope } from './useWobbaInScope';

/** While the app starts, the conversation that will show a prompt may be a moment behind. */
const ANNOUNCE_AFTER_MS = 400;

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
  useNotices(useWobbaInScope());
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

/** One at a time: a notice takes the place of the one before, which would go unseen. Dialogs and sheets come first. */
function useNotices(scope: WobbaScope): void {
  const prompts = useStore(secretPromptStore, (state) => state.prompts);
  const claims = useStore(secretPromptStore, (state) => state.claims);
  const announced = useStore(secretAttentionStore, (state) => state.announced);
  const visibleRequests = useStore(secretAttentionStore, (state) => state.visibleRequests);
  const cards = useDecisionDockStore((state) => state.cards);
  const machineId = useWobbaMachineId();
  const toast = useCurrentToast();
  const isCovered = useOverlayActive();
  const notice = useRef<{ group: SecretNoticeGroup; dismiss: () => boolean }>(undefined);

  useEffect(() => {
    const isOpen = ({ id }: SecretPrompt) => prompts.some((prompt) => prompt.id === id);
    const shown = notice.current;
    if (shown && (isCovered || !shown.group.prompts.some(isOpen))) {
      const wasInterrupted = shown.dismiss() && isCovered;
      notice.current = undefined;
      const { forgetAnnounced } = secretAttentionStore.getState();
      if (wasInterrupted) for (const prompt of shown.group.fresh) forgetAnnounced(promptNoticeKey(prompt));
    }
    if (scope === PENDING_SCOPE) return;

    const requestIdOf = (prompt: SecretPrompt) =>
      promptRequestId(
        prompt,
        (promptId) =>
          cards.find(
            ({ correlationId, sourceMachineId }) =>
              correlationId === promptId && sourceMachineId === prompt.machineId,
          )?.id ?? null,
      );
    const { groups, seen } = planSecretNotices(promptsInScope(prompts, scope, machineId), {
      announced,
      claims,
      visibleRequests,
      requestIdOf,
    });
    const { markAnnounced } = secretAttentionStore.getState();
    const unannounced = new Set(groups.flatMap(({ fresh }) => fresh.map(promptNoticeKey)));
    markAnnounced(seen.filter((key) => !unannounced.has(key)));

    const [group] = groups;
    if (!group || toast || isCovered) return;
    const timer = setTimeout(() => {
      // Marked before it is shown, so that a change in between can't show it twice.
      markAnnounced(group.fresh.map(promptNoticeKey));
      notice.current = { group, dismiss: announce(group, requestIdOf, scope) };
    }, ANNOUNCE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [prompts, claims, announced, visibleRequests, cards, toast, isCovered, scope, machineId]);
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
  scope: string | null,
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
    onAction: () =>
      openRequest({ machineId: first.machineId, ownerSessionId, requestId, promptId: first.id }),
    testID: 'secret-prompt-notice',
  });
}
