/** The actions of a quick ask: speaking, typing, sending and cancelling. */
import { router } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { notePlace } from '@/components/navigation/notePlace';
import { useOpenConversation } from '@/components/navigation/useOpenConversation';
import { useHardwareBack } from '@/hooks/useHardwareBack';
import { createQuickAskDictation, quickAskPhase } from '@/quickAsk/quickAskDictation';
import { useCanDictate } from '@/realtime/useCanDictate';
import { canPreviewImage } from '@/sync/share/shareContent';
import { routedShareIds } from '@/sync/share/shareHandoff';
import { returnToSource } from '@/sync/share/shareInbox';
import { enableShareReplyNotifications } from '@/sync/share/shareReplyNotifications';
import { useShareDraft } from '@/sync/share/useShareDraft';
import { useStorage } from '@/sync/store/storage';
import { failureWords } from '@/text/failureWords';

export function useQuickAsk(draftId: string | undefined) {
  const share = useShareDraft(draftId);
  const { owner, wobbas, draft, loaded, busy } = share;
  const openConversation = useOpenConversation();
  const phase = useStorage(quickAskPhase);
  const canDictate = useCanDictate();
  const [dictation] = useState(createQuickAskDictation);
  const text = useStore(dictation.text);

  const wobba = wobbas.find(({ isDefault }) => isDefault) ?? wobbas[0];
  const frozen = draft?.target !== undefined;
  const screenshot = draft?.files.find(canPreviewImage) ?? draft?.files[0];

  useEffect(() => {
    for (const id of [draftId, draft?.id]) if (id) routedShareIds.add(id);
  }, [draftId, draft?.id]);

  const { startDraft } = share;
  const hasDraft = draft !== null;
  useEffect(() => {
    if (!hasDraft && owner && loaded) startDraft();
  }, [hasDraft, owner, loaded, startDraft]);

  const hasListened = useRef(false);
  const begin = useEffectEvent((canListen: boolean) => {
    if (share.prompt && !text) dictation.text.setState(share.prompt);
    if (hasListened.current || frozen || !canListen) return;
    hasListened.current = true;
    void dictation.start();
  });
  const shownId = draft?.id;
  useEffect(() => {
    if (shownId && owner) begin(canDictate);
  }, [shownId, owner, canDictate]);

  useEffect(() => () => dictation.close(), [dictation]);

  const send = async () => {
    if (!wobba || busy || phase === 'transcribing') return;
    // If the dictation fails, the question would be sent without its text. The user can repeat it, or send
    // what there is.
    if (!(await dictation.stop())) return;
    share.editDraft({ prompt: dictation.text.getState().trim() });
    const isHere = notePlace();
    const target = await share.send(wobba.id);
    if (!target) return;
    // The screen takes a moment to close, and a second press must not send the question again.
    dictation.text.setState('');
    enableShareReplyNotifications();
    if (isHere() && !(await leave())) openConversation(target.sessionId, { machineId: target.machineId });
  };

  const cancel = async () => {
    if (share.locked()) return;
    await dictation.abandon();
    try {
      await share.discard();
    } catch (error) {
      share.setError(failureWords(error));
      return;
    }
    await leave();
  };

  useHardwareBack(() => {
    if (!busy) void cancel();
  });

  return {
    ...share,
    wobba,
    frozen,
    screenshot,
    phase,
    text,
    write: (next: string) => dictation.text.setState(next),
    canSend: !!wobba && hasDraft && phase !== 'transcribing' && (!!screenshot || text.trim() !== ''),
    send,
    cancel,
    /** Undefined if there is no microphone. */
    pressMicrophone: canDictate ? dictation.pressMicrophone : undefined,
    stopDictation: dictation.stop,
  };
}

/** Returns to where the user was. Resolves with whether another app is now in front. */
function leave(): Promise<boolean> {
  router.dismissTo('/');
  return returnToSource();
}
