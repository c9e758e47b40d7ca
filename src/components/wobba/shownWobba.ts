/** Determines which persona and which of its threads are on screen, so that lists can highlight them. */
import { useGlobalSearchParams, usePathname } from 'expo-router';
import { wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { sessionHref, workbenchActiveWobbaId } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';

type Known = Pick<WobbaStoreState, 'wobbas' | 'threadsByWobba' | 'currentWobbaId' | 'rootWobbaId'>;

/**
 * On pages that belong to no persona, this is the one that was shown last. `session` is the conversation on a
 * phone's home.
 */
export function activeWobbaId(path: string, session: string | undefined, known: Known): string | null {
  const { wobbas, threadsByWobba, currentWobbaId, rootWobbaId } = known;
  if (path !== '/') {
    return workbenchActiveWobbaId(path, wobbas, threadsByWobba) ?? currentWobbaId ?? rootWobbaId;
  }
  const ofSession = session && workbenchActiveWobbaId(sessionHref(session), wobbas, threadsByWobba);
  return ofSession || (wobbas.find(({ isDefault }) => isDefault)?.id ?? null);
}

export function useShownWobbaAndThread({ onPhone = false }: { onPhone?: boolean } = {}) {
  const path = usePathname();
  const params = useGlobalSearchParams<{ id?: string; threadId?: string; session?: string }>();
  const session = onPhone ? params.session : undefined;
  const wobbaId = useWobbaStore((state) => activeWobbaId(path, session, state));
  const threadId = useWobbaStore(({ openThread, wobbas }) => {
    const isHome = path === '/' || path.startsWith('/wobba/');
    const onHome = isHome ? params.threadId || session || openThread?.threadId : undefined;
    const shown = path.startsWith('/session/') ? params.id : onHome;
    return shown && !wobbaOfConversation(shown, wobbas) ? shown : null;
  });
  return { wobbaId, threadId };
}
