/** The background work of a conversation, and the dialog that lists it. */

import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { useWorkItems } from '@/components/tasks/background/useWorkItems';
import { resolveWorkItemOpenTarget } from '@/components/tasks/background/workItemOpenTarget';
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { buildCefPaneSessionUrl } from '@/sync/browserPane/panePages';
import { getCefBrowserPaneState } from '@/sync/browserPane/paneStore';
import { canShowBeside, openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { getThreadOwnerProfileId } from '@/sync/session/threadSurface';
import type { Session } from '@/sync/store/types';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

const SessionWorkItemsModal = onDemand(
  async () => (await import('./SessionWorkItemsModal')).SessionWorkItemsModal,
);

const ONLY_NOTICES = { pollMs: 0 };

export function useSessionWorkItemControls(session: Session) {
  const { id: sessionId, metadata } = session;
  const machineId = metadata?.machineId;
  const { workItems } = useWorkItems(machineId, sessionId, ONLY_NOTICES);
  const onOpenThread = (threadId: string) => openWorkItemThread(threadId, { sessionId, machineId });
  const open = () => {
    if (!machineId) return;
    const profileId = getThreadOwnerProfileId(session);
    Modal.show({
      component: SessionWorkItemsModal,
      props: { machineId, sessionId, profileId, onOpenThread },
    });
  };
  return { workItems, onOpenThread, open };
}

/** Opens the thread beside the conversation if a browser pane can show it there, and otherwise in its place. */
function openWorkItemThread(
  threadId: string,
  { sessionId, machineId }: { sessionId: string; machineId: string | undefined },
): void {
  const openInPlace = () => openConversation(threadId, { machineId });
  // The pane only shows for the active conversation, over which this one may lie in a panel.
  const owner = getCefBrowserPaneState().activeSessionId ?? sessionId;
  if (resolveWorkItemOpenTarget({ hasNativePane: canShowBeside(owner) }) === 'route') {
    openInPlace();
    return;
  }
  const isHere = notePlace();
  openPageBeside(owner, buildCefPaneSessionUrl(threadId, machineId)).catch((error) => {
    frontendLog(`[subagent-pane] Failed to open ${threadId}: ${errorText(error)}`, 'error');
    if (isHere()) openInPlace();
  });
}

async function openPageBeside(sessionId: string, url: string): Promise<void> {
  if (getCefBrowserPaneState().activeSessionId !== sessionId) {
    const { activateCefBrowserPaneSession } = await import('@/sync/browserPane/paneActivation');
    await activateCefBrowserPaneSession(sessionId);
  }
  await openCefBrowserPane(url, sessionId);
}
