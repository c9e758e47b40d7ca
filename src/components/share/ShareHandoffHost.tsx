/** Opens the screen for what another app shared while this one was away. Draws nothing. */
import { router } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { watchAppState } from '@/platform/appState';
import { getServerUrl } from '@/sync/server/serverConfig';
import { readShareDrafts, shareOwner } from '@/sync/share/shareDraft';
import { HANDOFF_DELAY_MS, handoffRoute, pickHandoffDraft, routedShareIds } from '@/sync/share/shareHandoff';
import { isShareContainerMissing, type ShareInbox, useShareInbox } from '@/sync/share/shareInbox';
import { currentRoute } from '@/utils/currentRoute';

export function ShareHandoffHost(): null {
  const { credentials } = useAuth();
  const owner = shareOwner(getServerUrl(), credentials?.userId);
  const inbox = useShareInbox();
  useEffect(() => {
    if (inbox) return watchInbox(inbox, owner);
  }, [inbox, owner]);
  return null;
}

/** Checks the inbox soon, and again after each return to the app. */
function watchInbox(inbox: ShareInbox, owner: string | null): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const schedule = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      handOff(inbox, owner).catch((error) => {
        // Without a container there is nothing to look at; after any other failure the next return tries again.
        if (isShareContainerMissing(error)) stopWatching();
      });
    }, HANDOFF_DELAY_MS);
  };
  const stopWatching = watchAppState((active) => {
    if (active) schedule();
  });
  schedule();
  return () => {
    clearTimeout(timer);
    stopWatching();
  };
}

async function handOff(inbox: ShareInbox, owner: string | null): Promise<void> {
  if (isShareShown()) return;
  const drafts = readShareDrafts(await inbox.list(owner ?? ''), owner);
  const draft = pickHandoffDraft(drafts, routedShareIds);
  if (!draft || isShareShown()) return;
  routedShareIds.add(draft.id);
  router.push(handoffRoute(draft));
}

function isShareShown(): boolean {
  return currentRoute() === '/share';
}
