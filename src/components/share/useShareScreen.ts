/** What the user does on the share screen: pick a persona, send, or give it up. */
import { router } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { useOpenConversation } from '@/components/navigation/useOpenConversation';
import { useHardwareBack } from '@/hooks/useHardwareBack';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import {
  initialShareWobba,
  readLastShareWobba,
  shareStore,
  writeLastShareWobba,
} from '@/sync/share/lastShareWobba';
import { personaOn, type ShareDraft } from '@/sync/share/shareDraft';
import { routedShareIds } from '@/sync/share/shareHandoff';
import { returnToSource } from '@/sync/share/shareInbox';
import { enableShareReplyNotifications } from '@/sync/share/shareReplyNotifications';
import { noteShareSent } from '@/sync/share/shareReturn';
import { useShareDraft } from '@/sync/share/useShareDraft';
import { failureWords } from '@/text/failureWords';

export function useShareScreen(draftId: string | undefined, ask: boolean) {
  const share = useShareDraft(draftId);
  const { owner, machineId, wobbas, draft, busy } = share;
  const openConversation = useOpenConversation();
  const [picked, setPicked] = useState<ShareDraft['selection']>();
  const [confirming, setConfirming] = useState(false);
  /** The draft is gone, but the screen takes a moment to close. */
  const [isLeaving, setLeaving] = useState(false);

  const frozen = draft?.target !== undefined;
  const lastUsedId = readLastShareWobba(shareStore, owner, machineId);
  const selectedId = draft?.target
    ? personaOn(machineId, draft.target)
    : initialShareWobba(wobbas, personaOn(machineId, picked ?? draft?.selection), lastUsedId);

  useEffect(() => {
    for (const id of [draftId, draft?.id]) if (id) routedShareIds.add(id);
  }, [draftId, draft?.id]);

  const sendTo = async (wobbaId: string) => {
    const isHere = notePlace();
    const target = await share.send(wobbaId);
    if (!target || !draft) return;
    setLeaving(true);
    writeLastShareWobba(shareStore, owner, target.machineId, target.wobbaId);
    if (draft.origin !== 'ask') noteShareSent(draft.sourceApp);
    enableShareReplyNotifications();
    if (isHere()) openConversation(target.sessionId, { machineId: target.machineId });
  };

  // The address alone must not send anything, since any web page can open it: the draft must be a question, too.
  const asks = ask && draft?.origin === 'ask';
  const defaultId = wobbas.find(({ isDefault }) => isDefault)?.id;
  const hasAsked = useRef(false);
  const askAtOnce = useEffectEvent((wobbaId: string) => {
    if (hasAsked.current || busy) return;
    hasAsked.current = true;
    setPicked({ machineId, wobbaId });
    setConfirming(true);
    void sendTo(wobbaId);
  });
  useEffect(() => {
    if (asks && draft?.id && owner && defaultId) askAtOnce(draft.target?.wobbaId ?? defaultId);
  }, [asks, draft?.id, draft?.target?.wobbaId, owner, defaultId]);

  const cancel = async () => {
    if (share.locked()) return;
    try {
      await share.discard();
    } catch (error) {
      share.setError(failureWords(error));
      return;
    }
    setLeaving(true);
    // The share stays, and is offered again after the sign-in.
    if (!owner) for (const id of [draftId, draft?.id]) routedShareIds.delete(id ?? '');
    leaveShare();
    void returnToSource();
  };

  useHardwareBack(() => {
    if (busy) return;
    if (confirming && !frozen) setConfirming(false);
    else void cancel();
  });

  return {
    ...share,
    frozen,
    confirming,
    isLeaving,
    lastUsedId,
    selectedId,
    selected: wobbas.find(({ id }) => id === selectedId),
    cancel,
    closeConfirm: () => {
      if (!busy) setConfirming(false);
    },
    pick: ({ id: wobbaId }: WobbaRecord) => {
      if (!busy && !frozen) {
        const selection = { machineId, wobbaId };
        setPicked(selection);
        if (machineId) share.editDraft({ selection });
      }
      setConfirming(true);
    },
    send: () => {
      const wobbaId = draft?.target?.wobbaId ?? selectedId;
      if (wobbaId) void sendTo(wobbaId);
    },
  };
}

export function leaveShare(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
