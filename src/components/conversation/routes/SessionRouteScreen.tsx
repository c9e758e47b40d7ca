/** The route of any conversation. In a wide window, a persona's conversations show in the persona's home instead. */
import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { WobbaShellContext } from '@/components/chat/displayMode';
import { keepEntry } from '@/components/navigation/backTrail';
import { markOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import { useApplyRouteMachineFilter } from '@/components/navigation/routeMachineFilter';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { useLeaveClosedThread } from '@/components/wobba/threads/useLeaveClosedThread';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useContinuationTail } from '@/sync/personas/continuation';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ThreadSessionPage } from '../page/ThreadSessionPage';
import { PhoneConversationRedirect } from './PhoneConversationRedirect';
import { SESSION_REROUTE_GRACE_MS, type SessionRoutePlan, sessionRoutePlan } from './sessionRoutePlan';
import { useSessionPageMounted } from './useSessionPageMounted';

/**
 * Every hook runs before the first early return, as React needs the same hooks in the same order
 * at each render. The checks then narrow the plan step by step. The redirect to the phone's home
 * comes before `isMounted`, so a screen without a mounted page can still redirect.
 */
export function SessionRouteScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { hasAppAccess } = useAuth();
  const mode = useWobbaHomeMode();
  const machineId = useApplyRouteMachineFilter();
  const tail = useContinuationTail(id);
  const isMounted = useSessionPageMounted();
  const plan = useSessionRoutePlan(id, { mode, machineId, hasTail: !!tail });
  // Without access, the plan is withheld, so no redirect happens while the sign-in entry shows.
  useReroute(hasAppAccess ? plan : null);
  useLeaveClosedThread(id);

  if (!hasAppAccess) return <BrowserAuthEntry />;
  if (plan.kind === 'phone-home') {
    return <PhoneConversationRedirect session={plan.session} wobba={plan.wobba} machineId={machineId} />;
  }
  if (!isMounted) return null;
  // What remains here is 'resolving' or 'reroute'. For 'reroute', the waiting screen stands in
  // until the timer in `useReroute` navigates.
  if (plan.kind !== 'page') return <ScreenWaiting />;
  return (
    <WobbaShellContext value={mode === 'wobba'}>
      <ThreadSessionPage
        key={id}
        id={id}
        readOnlyReason={tail && t('agentInput.codexPermissionMode.readOnly')}
        onBack={tail ? () => openConversation(tail) : undefined}
      />
    </WobbaShellContext>
  );
}

function useSessionRoutePlan(
  id: string,
  route: Pick<Parameters<typeof sessionRoutePlan>[0], 'mode' | 'machineId' | 'hasTail'>,
): SessionRoutePlan {
  const split = useIsTablet();
  // Holds the id whose grace time is over, not a flag. If `id` changes from 'a' to 'b', 'a' no
  // longer matches, so the new conversation starts with its full wait at once.
  const [graceOverFor, setGraceOverFor] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setGraceOverFor(id), SESSION_REROUTE_GRACE_MS);
    return () => clearTimeout(timer);
  }, [id]);
  const { machineId: wobbaMachineId, wobbas, rootWobbaId, threadsByWobba } = useWobbaStore();
  const sessionsById = useStorage(({ sessions }) => sessions);
  // Worked out at each render from subscribed stores. Personas that arrive after the grace time
  // can therefore still turn 'page' into 'reroute'.
  return sessionRoutePlan({
    ...route,
    id,
    split,
    isGraceOver: graceOverFor === id,
    wobbaMachineId,
    wobbas,
    rootWobbaId,
    threadsByWobba,
    sessionsById,
  });
}

/** Redirects a conversation to its persona's home while this screen is in front. */
function useReroute(plan: SessionRoutePlan | null): void {
  const isFocused = useIsFocused();
  const target = plan?.kind === 'reroute' && isFocused ? plan : null;
  // `sessionRoutePlan` builds a new object each time. Taken apart into strings, the target stays
  // equal between renders, so the effect below doesn't restart its timer needlessly.
  const { href, openThread } = target ?? {};
  const { wobbaId, threadId } = openThread ?? {};
  useEffect(() => {
    if (!href) return;
    // Runs in a separate task. Otherwise, the router would repeat the "back" that led here in the browser's history.
    const timer = setTimeout(() => {
      // Null for a main conversation, which clears the thread that was open before.
      const thread = wobbaId && threadId ? { wobbaId, threadId } : null;
      useWobbaStore.getState().setOpenThread(thread);
      markOpenThreadHandoff(thread);
      // Replacing takes this screen out of the stack, so "back" doesn't return to a route that
      // would redirect again.
      if (href !== '/') return router.replace(href);
      // The home is already at the bottom of the stack. Returning there must not remove the user's entries in between.
      keepEntry(() => {
        router.dismissTo(href);
        return 'dismissTo';
      });
    });
    // Cancels a redirect that hasn't run yet if the target changes or the screen loses focus.
    return () => clearTimeout(timer);
  }, [href, wobbaId, threadId]);
}
