/**
 * The composers of all conversations. Their content outlives the page, so that users find it unchanged when they come
 * back, a withdrawn message has somewhere to go, and two pages of a conversation show the same. It also outlives a reload:
 * the text as a draft, which all windows share, and the rest with `contentKeeper`.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { releaseComposerBlockers } from '@/components/decisions/composerAnswer';
import { moveAnswering, resumeAnswering } from '@/components/decisions/inlineChoiceComposerStore';
import { Modal } from '@/modal';
import { watchAppState, watchWindowBlur } from '@/platform/appState';
import { askBeforeLeaving } from '@/platform/reloadApp';
import { untilReached } from '@/sync/outbox/machineReach';
import { messageDispatch } from '@/sync/outbox/messageDispatch';
import { resumeMessages } from '@/sync/outbox/resumeMessages';
import { useWobbaContinuedFrom } from '@/sync/personas/useWobbas';
import { loadSessionDrafts, saveSessionDrafts } from '@/sync/settings/persistence';
import { daemonCapabilityStatus } from '@/sync/store/machineHooks';
import { storage, useStorage } from '@/sync/store/storage';
import { queuedPayloads } from '@/sync/submissions/submissions';
import { dropUnsentTexts } from '@/sync/submissions/unsentTexts';
import { t } from '@/text';
import { trackMessageSent } from '@/track/tracking';
import { createComposerFiles, type FileServices } from './composerFiles';
import { createComposerHolder } from './composerHolder';
import { createComposerSending, type SendingServices } from './composerSending';
import { createContentKeeper, holdsMoreThanText, messageWith } from './contentKeeper';

export type SessionComposer = ReturnType<typeof createSessionComposer>;

const composers = new Map<string, SessionComposer>();
askBeforeLeaving(() =>
  [...composers.values()].some(
    ({ content, isContentKept }) => !isContentKept() && holdsMoreThanText(content()),
  ),
);

export function composerOf(sessionId: string): SessionComposer {
  const existing = composers.get(sessionId);
  if (existing) return existing;
  const composer = createSessionComposer(sessionId);
  composers.set(sessionId, composer);
  return composer;
}

/** Sends what waited when the app was closed or reloaded, in all conversations. */
export const resumeUnsentMessages = () =>
  void resumeMessages((sessionId, message) => {
    const composer = composerOf(sessionId);
    const { id, text, answers } = message;
    if (!answers) return void composer.resume(message);
    // The composer may have kept the words until the answer would have arrived.
    if (composer.content().text.trim() !== text) composer.putBack({ ...message, replyTo: undefined });
    // Only its card can take an answer, and together with other text it would be a different one.
    if (composer.content().text.trim() === text) resumeAnswering(sessionId, answers);
    dropUnsentTexts(sessionId, [id]);
  });

export function useComposer(sessionId: string) {
  const composer = composerOf(sessionId);
  const draft = useStorage((state) => state.sessions.get(sessionId)?.draft ?? '');
  useEffect(() => composer.adoptDraft(draft), [composer, draft]);
  const earlierIds = useWobbaContinuedFrom(sessionId);
  useEffect(() => {
    void composer.restoreContent();
    void takeFromEarlier(earlierIds, composer);
  }, [earlierIds, composer]);

  useEffect(() => {
    // A page is hidden before it closes or reloads. Another window may show the same conversation.
    const stops = [watchAppState(composer.saveDraft), watchWindowBlur(composer.saveDraft)];
    return () => {
      for (const stop of stops) stop();
      composer.saveDraft();
    };
  }, [composer]);

  // Before the user can send another one, which would overtake them.
  useEffect(resumeUnsentMessages, []);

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
  untilReached,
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
  const files = createComposerFiles(holder, FILES);
  return {
    ...holder,
    ...files,
    ...createComposerSending(holder, SENDING),
    ...createContentKeeper(holder, files),
  };
}

/**
 * Another device may start a conversation over while the user writes, or while this one is off, and nobody can write in the
 * earlier one any more.
 */
async function takeFromEarlier(earlierIds: readonly string[], composer: SessionComposer): Promise<void> {
  const drafts = loadSessionDrafts();
  const last = earlierIds.at(-1);
  const left = earlierIds.filter((id) => id === last || composers.has(id) || Object.hasOwn(drafts, id));
  // What comes back goes before what is there, so the oldest comes last.
  for (const id of left.reverse()) {
    const earlier = composerOf(id);
    // Another window may have taken the text already.
    earlier.adoptDraft(drafts[id] ?? '');
    moveContent(earlier, composer);
  }
  // The store changes no draft of a session that its machine no longer lists.
  const others = Object.entries(loadSessionDrafts()).filter(([id]) => !left.includes(id));
  if (left.some((id) => Object.hasOwn(drafts, id))) saveSessionDrafts(Object.fromEntries(others));
  for (const id of left) {
    const earlier = composerOf(id);
    await earlier.restoreContent();
    moveContent(earlier, composer);
  }
}

function moveContent(from: SessionComposer, to: SessionComposer): void {
  const content = from.content();
  if (!content.text.trim() && !holdsMoreThanText(content)) return;
  // The message that it replies to stays behind.
  to.takeOver({ ...messageWith(content), replyTo: undefined });
  from.takeAway(content);
  moveAnswering(from.sessionId, to.sessionId);
}
