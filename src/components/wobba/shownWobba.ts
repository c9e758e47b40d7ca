/** Determines which persona and which of its threads are on screen, so that lists can highlight them. */
import { useGlobalSearchParams, usePathname } from 'expo-router';
import { wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { workbenchActiveWobbaId } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore, type WobbaStoreState } from '@/sync/personas/wobbaStore';
import { useWobbaOwningSession } from './useWobbaAvatarState';

type Known = Pick<WobbaStoreState, 'wobbas' | 'threadsByWobba' | 'currentWobbaId' | 'rootWobbaId'>;

/**
 * On pages that belong to no persona, this is the one that was shown last. `ownerId` is the persona of the conversation
 * on screen.
 */
export function activeWobbaId(path: string, ownerId: string | undefined, known: Known): string | null {
  const { wobbas, threadsByWobba, currentWobbaId, rootWobbaId } = known;
  const shown = ownerId ?? workbenchActiveWobbaId(path, wobbas, threadsByWobba);
  if (shown) return shown;
  return path === '/'
    ? (wobbas.find(({ isDefault }) => isDefault)?.id ?? null)
    : (currentWobbaId ?? rootWobbaId);
}

export function useShownWobbaAndThread({ onPhone = false }: { onPhone?: boolean } = {}) {
  const path = usePathname();
  const params = useGlobalSearchParams<{ id?: string; threadId?: string; session?: string }>();
  const session = onPhone ? params.session : undefined;
  const isConversation = path.startsWith('/session/');
  const ownerId = useWobbaOwningSession(isConversation ? params.id : path === '/' ? session : null)?.id;
  const wobbaId = useWobbaStore((state) => activeWobbaId(path, ownerId, state));
  const threadId = useWobbaStore(({ openThread, wobbas }) => {
    const isHome = path === '/' || path.startsWith('/wobba/');
    const onHome = isHome ? params.threadId || session || openThread?.threadId : undefined;
    const shown = isConversation ? params.id : onHome;
    return shown && !wobbaOfConversation(shown, wobbas) ? shown : null;
  });
  return { wobbaId, threadId };
}
