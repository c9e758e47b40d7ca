/**
 * Addresses of calls name a persona as a contact. They have no screens of their own and redirect to the
 * persona's main conversation.
 */
import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { NoMachinePage } from '@/components/machines/readiness/NoMachinePage';
import { useMachineOnboardingState } from '@/components/machines/readiness/useMachineOnboardingState';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { openWobba } from '@/sync/personas/wobbaRefresh';
import { wobbaMainHref } from '@/sync/personas/wobbaRoutes';

export function CallContactScreen() {
  const { contactId } = useLocalSearchParams<{ contactId?: string }>();
  return <WobbaMainRedirect key={contactId} wobbaId={contactId} />;
}

/** Without an id, this redirects to the default persona. */
export function WobbaMainRedirect({ wobbaId }: { wobbaId?: string }) {
  const { hasAppAccess } = useAuth();
  const machineId = useWobbaMachineId();
  const isFocused = useIsFocused();
  const needsMachine = useMachineOnboardingState() === 'needs-machine';
  const { data: target } = useKeyedLoad(
    hasAppAccess && machineId ? [machineId, wobbaId] : null,
    ([machine, id]) => mainConversationHref(machine, id),
    { deadlineMs: null, isLasting: true },
  );

  useEffect(() => {
    if (!target || !isFocused) return;
    if (target === '/') router.dismissTo('/');
    else router.replace(target);
  }, [target, isFocused]);

  if (!hasAppAccess) return <BrowserAuthEntry />;
  return needsMachine ? <NoMachinePage testID="screen-wobba" /> : <ScreenWaiting testID="opening-wobba" />;
}

/** If the persona no longer exists, returns the address of the default one, and if that fails too, the home. */
function mainConversationHref(machineId: string, wobbaId: string | undefined): Promise<string> {
  return openWobba(machineId, wobbaId)
    .catch(() => openWobba(machineId))
    .then(
      ({ mainThreadId }) => wobbaMainHref(mainThreadId),
      () => '/',
    );
}
