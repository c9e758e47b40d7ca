/** Marks the tab's icon while an agent waits for a permission. */
import { useLayoutEffect } from 'react';
import { useStorage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { rememberEach } from '@/utils/remember';
import { canUseFavicon, resetFavicon, updateFaviconWithNotification } from './favicon';

/** This runs at every write to the store, most of which don't change the sessions. */
const hasPendingPermission = rememberEach((sessions: StorageState['sessions']) => {
  for (const { presence, agentState } of sessions.values()) {
    if (presence === 'online' && agentState?.requests && Object.keys(agentState.requests).length > 0)
      return true;
  }
  return false;
});

export function FaviconPermissionIndicator() {
  const isMarked = useStorage((state) => canUseFavicon() && hasPendingPermission(state.sessions));
  useLayoutEffect(() => {
    if (!isMarked) return;
    updateFaviconWithNotification();
    return resetFavicon;
  }, [isMarked]);
  return null;
}
