/** One draft for a screen, kept in step with the account, the persona machine and the app's return to the foreground. */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useAuth } from '@/auth/AuthContext';
import { TokenStorage } from '@/auth/tokenStorage';
import { watchAppState } from '@/platform/appState';
import { apiSocket } from '../apiSocket';
import { useWobbaMachineId } from '../personas/useWobbas';
import { refreshWobbas } from '../personas/wobbaRefresh';
import { useWobbaStore } from '../personas/wobbaStore';
import { getServerUrl } from '../server/serverConfig';
import { useIsMachineOnline } from '../store/machineHooks';
import { deliverShare } from './deliverShare';
import { shareOwner } from './shareDraft';
import { createShareDraftHolder } from './shareDraftHolder';
import { shareInbox, useShareInbox } from './shareInbox';

/**
 * Every render reads the draft from the holder's store, while account, machine and inbox come from
 * their own hooks. The three effects push changes into the holder: a new owner or draft id opens
 * again, a return to the foreground reloads, and a reachable persona machine has its list
 * refreshed.
 */
export function useShareDraft(draftId?: string) {
  const { credentials } = useAuth();
  const owner = shareOwner(getServerUrl(), credentials?.userId);
  const machineId = useWobbaMachineId();
  const isMachineOnline = useIsMachineOnline(machineId);
  const wobbas = useWobbaStore((state) => state.wobbas);
  const inbox = useShareInbox();
  // The function is passed uncalled, so React runs it on the first render alone. The holder then
  // stays the same object, and the effects that depend on it don't restart.
  const [holder] = useState(createHolder);
  const state = useStore(holder.state);
  const shownId = state.draft?.id;

  // What open returns becomes the effect's cleanup, run before the next open and on unmount.
  useEffect(() => holder.open(owner, draftId), [holder, owner, draftId]);

  useEffect(
    () =>
      watchAppState((active) => {
        if (active) void holder.reload();
      }),
    [holder],
  );

  useEffect(() => {
    // An offline machine is read when it is back: nothing has failed until then.
    if (!shownId || !owner || !machineId || !isMachineOnline) return;
    // The effect depends on the draft's id and not on the draft, so typing in the prompt causes no
    // new refresh.
    refreshWobbas(machineId).catch((error) => holder.setError(String(error)));
  }, [holder, shownId, owner, machineId, isMachineOnline]);

  return {
    ...state,
    machineId,
    /** Null until it is known. */
    isMachineOnline,
    wobbas,
    prompt: state.draft?.prompt ?? '',
    available: inbox !== null && !state.unavailable,
    reload: holder.reload,
    setError: holder.setError,
    editDraft: holder.editDraft,
    discard: holder.discard,
    send: holder.send,
    startDraft: holder.startDraft,
    locked: holder.locked,
  };
}

function createHolder() {
  return createShareDraftHolder({
    inbox: shareInbox,
    // Read at the time of the call: the holder outlives many renders, and an owner captured at
    // creation would go stale after a change of account.
    currentOwner: () => shareOwner(getServerUrl(), TokenStorage.peekCredentials()?.userId),
    captureIdentity: () => apiSocket.captureIdentityGuard(),
    personaMachineId: () => useWobbaStore.getState().machineId,
    knownWobba: (id) => useWobbaStore.getState().wobbas.some((wobba) => wobba.id === id),
    deliver: deliverShare,
  });
}
