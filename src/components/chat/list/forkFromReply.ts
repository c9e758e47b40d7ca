/** Starts a new thread from one of a conversation's replies, and opens it. */

import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { onDemand } from '@/components/ui/onDemand';
import { forkThreadOrAlert } from '@/components/wobba/threads/forkThread';
import { Modal } from '@/modal';
import { machineListWorktrees } from '@/sync/ops/sessionLifecycle';
import { isUntitledChatSentinel } from '@/sync/session/untitledChat';
import { storage } from '@/sync/store/storage';
import { onOneLine } from '@/sync/transcript/items/toolStepText';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { persistedMessageId } from './buildChatRows';

const ForkWorkdirModal = onDemand(async () => (await import('./ForkWorkdirModal')).ForkWorkdirModal);

const TITLE_MAX_CHARS = 48;

/**
 * Only one fork runs at a time. Rows keep the function from their first render, so it reads the session when it is
 * called.
 * @param markPending called with the id of the row from which the machine is forking, and with null afterwards
 */
export function createReplyFork(sessionId: string, markPending: (rowId: string | null) => void) {
  let isBusy = false;

  return async (reply: AgentTextMessage): Promise<void> => {
    const { machineId, name, path } = storage.getState().sessions.get(sessionId)?.metadata ?? {};
    if (!machineId) return Modal.alert(t('chatList.forkErrorTitle'), t('chatList.forkErrorNoMachine'));
    if (isBusy) return;

    const fork = async (workdir?: string) => {
      if (isBusy) return;
      isBusy = true;
      markPending(reply.id);
      const isHere = notePlace();
      const options = { title: forkTitle(name, reply), messageId: persistedMessageId(reply), workdir };
      const thread = await forkThreadOrAlert(machineId, sessionId, options).finally(() => {
        isBusy = false;
        markPending(null);
      });
      if (!thread) return;
      storage.getState().applySessions([thread]);
      if (isHere()) openConversation(thread.id);
    };

    // A double click must not fork twice, though no button shows as busy yet.
    isBusy = true;
    const worktrees = await machineListWorktrees(machineId, sessionId);
    isBusy = false;
    if (worktrees.length === 0) return fork();

    const onChoose = (workdir?: string) => {
      Modal.hide(dialogId);
      void fork(workdir);
    };
    const dialogId = Modal.show({
      component: ForkWorkdirModal,
      props: { worktrees, currentWorkdir: path, onChoose },
    });
  };
}

/** A fork is named after its parent, else after the reply at which it branches off. */
export function forkTitle(parentName: string | undefined, reply: { text: string }): string {
  const name = parentName?.trim();
  if (name && !isUntitledChatSentinel(name)) return t('chatList.forkTitleFromParent', { name });
  // Split into whole characters, so that none is cut in half.
  const characters = [...onOneLine(reply.text)];
  if (characters.length === 0) return t('chatList.defaultForkTitle');
  return characters.slice(0, TITLE_MAX_CHARS).join('') + (characters.length > TITLE_MAX_CHARS ? '...' : '');
}
