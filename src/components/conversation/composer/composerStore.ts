/**
 * The composers of all conversations. What they hold outlives the page: whoever comes back finds it as it was, a queued
 * message that is taken back while nobody looks has somewhere to go, and two pages of one conversation show the same. Of
 * all this only the words outlive the app, as drafts.
 */
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { releaseComposerBlockers } from '@/components/decisions/composerAnswer';
import { resumeAnswering } from '@/components/decisions/inlineChoiceComposerStore';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { Modal } from '@/modal';
import { watchAppState, watchWindowBlur } from '@/platform/appState';
import { messageDispatch } from '@/sync/outbox/messageDispatch';
import { recoverUnsentTexts } from '@/sync/outbox/recoverUnsentTexts';
import { daemonCapabilityStatus } from '@/sync/store/machineHooks';
import { storage, useStorage } from '@/sync/store/storage';
import { queuedPayloads } from '@/sync/submissions/submissions';
import type { UnsentMessage } from '@/sync/submissions/unsentTexts';
import { t } from '@/text';
import { trackMessageSent } from '@/track/tracking';
import { createComposerFiles, type FileServices } from './composerFiles';
import { createComposerHolder } from './composerHolder';
import { createComposerSending, type SendingServices } from './composerSending';

export type SessionComposer = ReturnType<typeof createSessionComposer>;

const composers = new Map<string, SessionComposer>();

export function composerOf(sessionId: string): SessionComposer {
  const held = composers.get(sessionId);
  if (held) return held;
  const composer = createSessionComposer(sessionId);
  composers.set(sessionId, composer);
  return composer;
}

/** Messages that were not delivered before the app was closed come back into the composer. */
export function useComposer(sessionId: string) {
  const composer = composerOf(sessionId);
  const draft = useStorage((state) => state.sessions.get(sessionId)?.draft ?? '');
  useEffect(() => composer.adoptDraft(draft), [composer, draft]);

  useEffect(() => {
    // A page that is closed or reloaded is hidden first. Another window may show the same conversation.
    const stops = [watchAppState(composer.saveDraft), watchWindowBlur(composer.saveDraft)];
    return () => {
      for (const stop of stops) stop();
      composer.saveDraft();
    };
  }, [composer]);

  const recover = useRef<(() => Promise<void>) | null>(null);
  useEffect(() => {
    const left = new AbortController();
    const take = (messages: readonly UnsentMessage[]) => {
      composer.putUnsentBack(messages);
      const [unsent] = messages;
      // Beside other words they would be a different answer.
      const isAlone = composer.content().text === unsent?.text;
      if (unsent?.answers && isAlone) resumeAnswering(sessionId, unsent.answers);
    };
    const composerCalls = { take, giveBack: composer.takeArrivedAway };
    // Where the machine can't be asked whether it has them, it is asked when it is back.
    recover.current = () => recoverUnsentTexts(sessionId, composerCalls, left.signal).catch(() => {});
    void recover.current();
    return () => {
      recover.current = null;
      left.abort();
    };
  }, [sessionId, composer]);
  const machineId = useStorage((state) => state.sessions.get(sessionId)?.metadata?.machineId);
  useMachineReturn(machineId, () => void recover.current?.());

  return { composer, held: useStore(composer.store) };
}

const FILES: FileServices = {
  targetOf: (sessionId) => {
    const state = storage.getState();
    const machineId = state.sessions.get(sessionId)?.metadata?.machineId;
    return {
      machineId,
      isThisDevice: !!machineId && machineId === state.localMachineId,
      takesUploads: daemonCapabilityStatus(state, machineId, 'attachment-upload') !== 'unsupported',
    };
  },
  upload: async (...file) => (await import('@/sync/files/uploadAttachment')).uploadAttachment(...file),
};

const SENDING: SendingServices = {
  dispatch: messageDispatch,
  releaseBlockers: releaseComposerBlockers,
  queuedMessages: (sessionId) => queuedPayloads(storage.getState().sessionSubmissions.get(sessionId)),
  onSent: trackMessageSent,
  tellRejected: (reason) => Modal.alert(t('common.error'), reason),
  tellNotWithdrawn: (refusal) =>
    Modal.alert(
      t('errors.queueWithdrawTitle'),
      t(refusal === 'claimed' ? 'errors.queueAlreadyClaimed' : 'errors.queueWithdrawFailed'),
    ),
};

function createSessionComposer(sessionId: string) {
  const holder = createComposerHolder(sessionId);
  return { ...holder, ...createComposerFiles(holder, FILES), ...createComposerSending(holder, SENDING) };
}
