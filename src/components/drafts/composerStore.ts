/**
 * The composers of all conversations. Their content outlives the page, so that users find it unchanged when they come
 * back, a withdrawn message has somewhere to go, and two pages of a conversation show the same. Only the text outlives
 * the app, as a draft.
 */
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { releaseComposerBlockers } from '@/components/decisions/composerAnswer';
import { resumeAnswering } from '@/components/decisions/inlineChoiceComposerStore';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { Modal } from '@/modal';
import { watchAppState, watchWindowBlur } from '@/platform/appState';
import { noteReloadLoss } from '@/platform/reloadLosses';
import { messageDispatch } from '@/sync/outbox/messageDispatch';
import { recoverUnsentTexts } from '@/sync/outbox/recoverUnsentTexts';
import { continuedFromSegments } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { daemonCapabilityStatus } from '@/sync/store/machineHooks';
import { storage, useStorage } from '@/sync/store/storage';
import { composeOutboxMessage, isEmptyOutboxSubmission } from '@/sync/submissions/outboxMessage';
import { queuedPayloads } from '@/sync/submissions/submissions';
import type { UnsentMessage } from '@/sync/submissions/unsentTexts';
import { t } from '@/text';
import { trackMessageSent } from '@/track/tracking';
import { createComposerFiles, type FileServices } from './composerFiles';
import { type ComposerState, createComposerHolder } from './composerHolder';
import { createComposerSending, type SendingServices } from './composerSending';

export type SessionComposer = ReturnType<typeof createSessionComposer>;

const composers = new Map<string, SessionComposer>();
noteReloadLoss(() => [...composers.values()].some(({ content }) => holdsMoreThanText(content())));

export function composerOf(sessionId: string): SessionComposer {
  const existing = composers.get(sessionId);
  if (existing) return existing;
  const composer = createSessionComposer(sessionId);
  composers.set(sessionId, composer);
  return composer;
}

/** Also restores messages that were not delivered before the app was closed. */
export function useComposer(sessionId: string) {
  const composer = composerOf(sessionId);
  const draft = useStorage((state) => state.sessions.get(sessionId)?.draft ?? '');
  useEffect(() => composer.adoptDraft(draft), [composer, draft]);
  const earlierId = useWobbaStore(({ wobbas }) => continuedFromSegments(wobbas, sessionId).at(-1));
  useEffect(() => {
    if (earlierId) moveContent(composerOf(earlierId), composer);
  }, [earlierId, composer]);

  useEffect(() => {
    // A page is hidden before it closes or reloads. Another window may show the same conversation.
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
      // Together with other text, it would be a different answer.
      const isAlone = composer.content().text === unsent?.text;
      if (unsent?.answers && isAlone) resumeAnswering(sessionId, unsent.answers);
    };
    const composerCalls = { take, giveBack: composer.takeArrivedAway };
    // If the machine can't say now whether it has these messages, it is asked again when it returns.
    recover.current = () => recoverUnsentTexts(sessionId, composerCalls, left.signal).catch(() => {});
    void recover.current();
    return () => {
      recover.current = null;
      left.abort();
    };
  }, [sessionId, composer]);
  const machineId = useStorage((state) => state.sessions.get(sessionId)?.metadata?.machineId);
  useMachineReturn(machineId, () => void recover.current?.());

  return { composer, content: useStore(composer.store) };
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
  reportRejected: (reason) => Modal.alert(t('common.error'), reason),
  reportNotWithdrawn: (refusal) =>
    Modal.alert(
      t('errors.queueWithdrawTitle'),
      t(refusal === 'claimed' ? 'errors.queueAlreadyClaimed' : 'errors.queueWithdrawFailed'),
    ),
};

function createSessionComposer(sessionId: string) {
  const holder = createComposerHolder(sessionId);
  return { ...holder, ...createComposerFiles(holder, FILES), ...createComposerSending(holder, SENDING) };
}

/** Another device may start a conversation over while the user writes, and nobody can write in the earlier one any more. */
function moveContent(from: SessionComposer, to: SessionComposer): void {
  const content = from.content();
  const [images, skills, attachments] = [[...content.images], [...content.skills], [...content.attachments]];
  if (isEmptyOutboxSubmission(content.text, images, skills, attachments)) return;
  to.putBack(composeOutboxMessage({ ...content, id: '', images, skills, attachments, replyTo: null }));
  from.takeAway(content);
}

function holdsMoreThanText({
  isSending,
  images,
  skills,
  attachments,
  goalMode,
  replyTo,
}: ComposerState): boolean {
  return isSending || images.length + skills.length + attachments.length > 0 || goalMode || replyTo !== null;
}
