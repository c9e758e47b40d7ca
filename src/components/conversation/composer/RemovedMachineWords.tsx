/**
 * Hands back what the user was writing, and what no longer arrives, when conversations close because another window or
 * device has removed their machine.
 */
import { useEffect } from 'react';
import { composerOf } from '@/components/drafts/composerStore';
import { Modal } from '@/modal';
import { captureAccount } from '@/sync/server/captureAccount';
import { storage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { isOnlyHere } from '@/sync/submissions/unsentTexts';
import { currentLiveSubscriberSessionIds } from '@/sync/transcript/loadRules/liveSubscription';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { withoutAnswer } from '@/utils/hiddenValues';

export function RemovedMachineWords() {
  useEffect(() => {
    const isSameAccount = captureAccount();
    return storage.subscribe((state, { machines: before }) => {
      if (state.machines === before || !isSameAccount()) return;
      const words = wordsForRemoved(state, before);
      if (words) offer(words);
    });
  }, []);
  return null;
}

function wordsForRemoved(
  { machines, sessions, sessionSubmissions }: StorageState,
  before: StorageState['machines'],
): string {
  const isClosed = (sessionId: string) => {
    const machineId = sessions.get(sessionId)?.metadata?.machineId;
    return !!machineId && before.has(machineId) && !machines.has(machineId);
  };
  // A window hears of the removal late, and takes messages until then.
  const sent = [...sessionSubmissions].flatMap(([sessionId, submissions]) =>
    isClosed(sessionId)
      ? submissions.filter(isOnlyHere).map(({ payload }) => withoutAnswer(payload.text))
      : [],
  );
  const typed = currentLiveSubscriberSessionIds()
    .filter(isClosed)
    .map((sessionId) => composerOf(sessionId).content().text);
  return [...sent, ...typed].filter((text) => text.trim()).join('\n\n');
}

function offer(text: string): void {
  const copy = async () => {
    if ((await copyTextToClipboard(text)) === 'failed') offer(text);
  };
  Modal.alert(t('machine.removedElsewhere'), t('machine.writtenToRemoved', { text }), [
    { text: t('modals.close'), style: 'cancel' },
    { text: t('common.copy'), onPress: () => void copy() },
  ]);
}
