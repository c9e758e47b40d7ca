/**
 * Hands back what the user was writing when the conversation closes because another window or device has removed its
 * machine.
 */
import { useEffect } from 'react';
import { Modal } from '@/modal';
import { captureAccount } from '@/sync/server/captureAccount';
import { storage } from '@/sync/store/storage';
import { currentLiveSubscriberSessionIds } from '@/sync/transcript/loadRules/liveSubscription';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { composerOf } from './composerStore';

export function RemovedMachineWords() {
  useEffect(() => {
    const isSameAccount = captureAccount();
    return storage.subscribe(({ machines, sessions }, { machines: before }) => {
      if (machines === before || !isSameAccount()) return;
      for (const id of currentLiveSubscriberSessionIds()) {
        const machineId = sessions.get(id)?.metadata?.machineId;
        if (!machineId || machines.has(machineId) || !before.has(machineId)) continue;
        const { text } = composerOf(id).content();
        if (text.trim()) offer(text);
      }
    });
  }, []);
  return null;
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
