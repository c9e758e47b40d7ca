/** Lets the user start a persona's main conversation over, after a confirmation. */
import { router } from 'expo-router';
import { useRef } from 'react';
import { Modal } from '@/modal';
import {
  CONVERSATION_START_FRESH_CAPABILITY,
  canStartFresh,
  confirmAndStartFresh,
  routeAfterStartFresh,
  type StartFreshOutcome,
} from '@/sync/personas/startFresh';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { UNNAMED_WOBBA, type WobbaRecord } from '@/sync/personas/wobbaRecords';
import { refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useDaemonCapabilityStatus } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { currentRoute } from '@/utils/currentRoute';

/**
 * Tells whether the conversation can be started over, and returns the function that does it. The
 * confirmation, the request and the follow-up run inside confirmAndStartFresh, which gets its
 * texts and effects from here.
 */
export function useStartFreshConversation(
  wobba: Pick<WobbaRecord, 'mainThreadId' | 'name'> | null,
  { machineId: givenMachineId, onStarted }: { machineId?: string; onStarted?: () => void } = {},
): { canStartFresh: boolean; startFresh: () => Promise<StartFreshOutcome> } {
  const shownMachineId = useWobbaMachineId();
  // An empty id falls back to the shown machine too, as the operator is || and not ??.
  const machineId = givenMachineId || shownMachineId;
  const capability = useDaemonCapabilityStatus(machineId, CONVERSATION_START_FRESH_CAPABILITY);
  const isPossible = canStartFresh(wobba, capability);
  // A ref changes at once, without a render, so a second press in the same render already sees
  // that the first is running.
  const isRunning = useRef(false);

  const startFresh = async (): Promise<StartFreshOutcome> => {
    const mainThreadId = wobba?.mainThreadId;
    // These cases give the same outcome as a refusal, without showing a dialog.
    if (!isPossible || !mainThreadId || isRunning.current) return 'cancelled';
    isRunning.current = true;
    return confirmAndStartFresh(mainThreadId, textsFor(wobba.name || UNNAMED_WOBBA), {
      confirm: (title, body, buttons) => Modal.confirm(title, body, buttons),
      alert: (title, message) => Modal.alert(title, message),
      start: (threadId) => start(machineId, threadId),
      afterStart: async ({ sessionId }) => {
        onStarted?.();
        // A failure doesn't matter, since the machine also reports the change itself.
        await refreshWobbas(machineId).catch(() => {});
        // Reads the route after the refresh, since the user may have moved on by then. It needs
        // the old thread's id along with the new one, so mainThreadId was captured before the
        // start.
        const route = routeAfterStartFresh(currentRoute(), mainThreadId, sessionId);
        // Replaces the page, so that going back doesn't lead to the old conversation through this
        // entry.
        if (route) router.replace(route);
      },
    }).finally(() => {
      // Runs after a cancellation or a rejection as well. Otherwise the flag would block further
      // attempts until the component mounts again.
      isRunning.current = false;
    });
  };
  return { canStartFresh: isPossible, startFresh };
}

/** The first screen does without the module. */
const start = async (machineId: string, threadId: string) =>
  (await import('@/sync/ops/sessionSpawn')).machineConversationStartFresh(machineId, threadId);

function textsFor(name: string) {
  return {
    title: t('wobbaStartFresh.title'),
    body: t('wobbaStartFresh.body', { name }),
    confirm: t('wobbaStartFresh.confirm'),
    cancel: t('common.cancel'),
    failedTitle: t('wobbaStartFresh.failedTitle'),
    errorBusy: t('wobbaStartFresh.errorBusy'),
    errorUnknown: t('wobbaStartFresh.errorUnknown'),
  };
}
