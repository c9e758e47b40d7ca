import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { keepEntry } from '@/components/navigation/backTrail';
import { leaveToRootConversation } from '@/components/navigation/useNavigateToSession';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { useWobbaOwningSession } from '../useWobbaAvatarState';
import { threadClosed } from './threadActions';

/**
 * Shows the persona's main conversation in place of a thread that was archived, once the thread's details have closed.
 */
export function useLeaveClosedThread(threadId: string): void {
  const owner = useWobbaOwningSession(threadId);
  const isFocused = useIsFocused();
  const [closed, setClosed] = useState<{ threadId: string; session: string } | null>(null);
  // The persona is read at once, since an archived thread soon belongs to none.
  const noteClosed = useEffectEvent(() =>
    setClosed({ threadId, session: owner && !owner.isDefault ? owner.mainThreadId : '' }),
  );
  useEffect(() => threadClosed.subscribe(threadId, () => noteClosed()), [threadId]);

  const session = isFocused && closed?.threadId === threadId ? closed.session : null;
  useEffect(() => {
    if (session === null) return;
    // Runs in a separate task. Otherwise, the browser's history would keep the thread's entry below that of its details.
    const timer = setTimeout(() => {
      setClosed(null);
      keepEntry(() => {
        if (session) router.dismissTo({ pathname: '/', params: { session } });
        else leaveToRootConversation(router, isSplitShellNow());
        return 'dismissTo';
      });
    });
    return () => clearTimeout(timer);
  }, [session]);
}
