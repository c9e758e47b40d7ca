/** The routes of a persona and of one of its threads. */
import { router, useLocalSearchParams } from 'expo-router';
import { useAuth } from '@/auth/AuthContext';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { PhoneConversationRedirect } from '@/components/conversation/routes/PhoneConversationRedirect';
import { useSessionPageMounted } from '@/components/conversation/routes/useSessionPageMounted';
import { NoMachinePage } from '@/components/machines/readiness/NoMachinePage';
import { useMachineOnboardingState } from '@/components/machines/readiness/useMachineOnboardingState';
import { useApplyRouteMachineFilter } from '@/components/navigation/routeMachineFilter';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { wobbaHomeHref } from '@/sync/personas/wobbaRoutes';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { WobbaHome } from './WobbaHome';

export function WobbaRouteScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { hasAppAccess } = useAuth();
  const split = useIsTablet();
  const machineId = useApplyRouteMachineFilter();
  const isMounted = useSessionPageMounted();
  const needsMachine = useMachineOnboardingState() === 'needs-machine';
  if (!hasAppAccess) return <BrowserAuthEntry />;
  if (!split) return <PersonaRedirect wobbaId={id} machineId={machineId} />;
  if (needsMachine) return <NoMachinePage testID="screen-wobba" />;
  return isMounted && <WobbaHome wobbaId={id} />;
}

/** Keeps the persona's open thread when the window becomes narrow. */
function PersonaRedirect({ wobbaId, machineId }: { wobbaId: string; machineId: string | undefined }) {
  const session = useWobbaStore(({ openThread }) =>
    openThread?.wobbaId === wobbaId ? openThread.threadId : '',
  );
  return <PhoneConversationRedirect session={session} wobba={wobbaId} machineId={machineId} />;
}

export function WobbaThreadRouteScreen() {
  const { id, threadId } = useLocalSearchParams<{ id: string; threadId: string }>();
  const { hasAppAccess } = useAuth();
  const split = useIsTablet();
  const machineId = useApplyRouteMachineFilter();
  const isMounted = useSessionPageMounted();
  const back = () =>
    router.canGoBack() ? router.back() : router.replace(wobbaHomeHref({ id, isDefault: false }));
  if (!hasAppAccess) return <BrowserAuthEntry />;
  if (!split) return <PhoneConversationRedirect session={threadId} machineId={machineId} />;
  return isMounted && <ThreadSessionPage key={threadId} id={threadId} onBack={back} />;
}
