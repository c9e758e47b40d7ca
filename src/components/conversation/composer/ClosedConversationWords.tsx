/**
 * Hands back what the user was writing, and what no longer arrives, when another window or device deletes the conversation
 * or its persona, or removes its machine.
 */
import { useEffect } from 'react';
import { composerOf } from '@/components/drafts/composerStore';
import { Modal } from '@/modal';
import { forgetKeptComposers } from '@/sync/cache/keptComposers';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { deletedHere } from '@/sync/ops/deletedHere';
import { lineageWobbaOf, wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { captureAccount } from '@/sync/server/captureAccount';
import { loadSessionDrafts } from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { isOnlyHere } from '@/sync/submissions/unsentTexts';
import { currentLiveSubscriberSessionIds } from '@/sync/transcript/loadRules/liveSubscription';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { withoutAnswer } from '@/utils/hiddenValues';
import { asJsonObject } from '@/utils/json';

export function ClosedConversationWords() {
  useEffect(() => {
    const isSameAccount = captureAccount();
    const stopWatchingMachines = storage.subscribe(({ machines, sessions }, { machines: before }) => {
      if (machines === before || !isSameAccount()) return;
      const words = wordsIn((sessionId) => {
        const machineId = sessions.get(sessionId)?.metadata?.machineId;
        return !!machineId && before.has(machineId) && !machines.has(machineId);
      });
      if (words) offer(t('machine.removedElsewhere'), t('machine.writtenToRemoved', { text: words }), words);
    });
    const stopWatchingDeletions = subscribeAppEvent('norvo:session-deleted', (detail) => {
      const { sessionId } = asJsonObject(detail);
      if (typeof sessionId !== 'string' || !isSameAccount()) return;
      void forgetKeptComposers(sessionId);
      if (!deletedHere.has(sessionId)) offerDeleted((id) => id === sessionId);
    });
    const stopWatchingPersonas = useWobbaStore.subscribe(({ wobbas, machineId }, before) => {
      if (wobbas === before.wobbas || machineId !== before.machineId || !isSameAccount()) return;
      const isDeleted = (id: string) => !deletedHere.has(id) && wobbas.every((wobba) => wobba.id !== id);
      const { sessions } = storage.getState();
      offerDeleted((id) => {
        const wobba =
          wobbaOfConversation(id, before.wobbas) ??
          lineageWobbaOf(id, before.wobbas, before.threadsByWobba, sessions);
        return wobba !== null && isDeleted(wobba.id);
      });
    });
    return () => {
      stopWatchingMachines();
      stopWatchingDeletions();
      stopWatchingPersonas();
    };
  }, []);
  return null;
}

function wordsIn(isClosed: (sessionId: string) => boolean): string {
  // A window hears of the removal late, and takes messages until then.
  const sent = [...storage.getState().sessionSubmissions].flatMap(([sessionId, submissions]) =>
    isClosed(sessionId)
      ? submissions.filter(isOnlyHere).map(({ payload }) => withoutAnswer(payload.text))
      : [],
  );
  const drafts = loadSessionDrafts();
  const shown = currentLiveSubscriberSessionIds();
  const typed = [...new Set([...Object.keys(drafts), ...shown])]
    .filter(isClosed)
    .map((sessionId) =>
      shown.includes(sessionId) ? composerOf(sessionId).content().text : (drafts[sessionId] ?? ''),
    );
  return [...sent, ...typed].filter((text) => text.trim()).join('\n\n');
}

function offerDeleted(isDeleted: (sessionId: string) => boolean): void {
  const words = wordsIn(isDeleted);
  if (words)
    offer(t('sessionInfo.sessionDeleted'), t('sessionInfo.writtenToDeleted', { text: words }), words);
}

function offer(title: string, message: string, words: string): void {
  const copy = async () => {
    if ((await copyTextToClipboard(words)) === 'failed') offer(title, message, words);
  };
  Modal.alert(title, message, [
    { text: t('modals.close'), style: 'cancel' },
    { text: t('common.copy'), onPress: () => void copy() },
  ]);
}
