/** How the user takes over a step that an agent hands to them. */
import { type HandoffDetails, handoffRouteFor } from '@/attention/cardDetails';
import type { DecisionCard } from '@/attention/decisionCard';
import { listedSecretPrompt, type SecretPrompt, WITHOUT_OWNER } from '@/attention/secretPrompt';
import { openPluginActionLink } from '@/components/navigation/openPluginActionLink';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { getCefBrowserPaneState, useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { nowOf } from '@/utils/otherClocks';
import { isTauri } from '@/utils/tauri';

const CODE_VALID_MS = 600_000;
/** How long to wait for the pane before opening the page anyway. */
const PANE_WAIT_MS = 6000;

/** Whether the app runs on the machine that raised the card. */
export function onOwnerMachine({ sourceMachineId }: DecisionCard): boolean {
  return isTauri() && (!sourceMachineId || sourceMachineId === storage.getState().localMachineId);
}

/** The field for the code that the step needs: the listed prompt, else one made from the card. */
export function codePromptFor(
  card: DecisionCard,
  { codePromptId: id, codeLabel: label, sessionId, what }: HandoffDetails,
  prompts: readonly SecretPrompt[],
  now = Date.now(),
): SecretPrompt | null {
  if (!id || !label) return null;
  const { sourceMachineId: machineId, createdAtMs: createdAt, deadlineMs } = card;
  const durableRequest = id === card.id;
  return (
    listedSecretPrompt(prompts, { id, machineId, sessionId }) ?? {
      ...WITHOUT_OWNER,
      id,
      machineId,
      sessionId,
      label,
      purpose: what,
      sink: 'ephemeral',
      name: null,
      createdAt,
      deadlineAt:
        deadlineMs ?? (durableRequest ? Number.MAX_SAFE_INTEGER : nowOf(machineId, now) + CODE_VALID_MS),
      embedded: true,
      durableRequest,
    }
  );
}

/** Resolves to a hint to show to the user, or null. */
export async function runHandoffTakeover(
  card: DecisionCard,
  details: HandoffDetails,
): Promise<string | null> {
  const isOwner = onOwnerMachine(card);
  const route = handoffRouteFor(details, isOwner);
  if (!route) return isOwner ? null : t('i18nWobba.desktopTakeover');
  const { sessionId, targetId } = details;
  if (route.kind === 'plugin-rpc') {
    const machineId = card.sourceMachineId ?? storage.getState().localMachineId ?? '';
    const { pluginId, method: action } = route;
    await openPluginActionLink({ machineId, pluginId, action, params: { sessionId, targetId } }, false);
    return null;
  }
  if (!sessionId || !targetId) return null;
  await showPaneOf(sessionId);
  const { focusCefBrowserPaneTarget } = await import('@/sync/browserPane/paneTabActions');
  await focusCefBrowserPaneTarget(sessionId, targetId, { fullscreen: true });
  return null;
}

/** A pane belongs to the conversation on screen, which takes a moment to be there. */
function showPaneOf(sessionId: string): Promise<void> {
  const isActive = () => getCefBrowserPaneState().activeSessionId === sessionId;
  if (isActive()) return Promise.resolve();
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      unsubscribe();
      resolve();
    };
    const timer = setTimeout(end, PANE_WAIT_MS);
    const unsubscribe = useCefBrowserPaneStore.subscribe(() => isActive() && end());
    openConversation(sessionId);
  });
}
