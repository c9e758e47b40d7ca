/** The addresses of calls name a persona as a contact. They have no screens: they lead on to its main conversation. */
import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { openWobba } from '@/sync/personas/wobbaRefresh';
import { wobbaMainHref } from '@/sync/personas/wobbaRoutes';

export function CallContactScreen() {
  const { contactId } = useLocalSearchParams<{ contactId?: string }>();
  return <WobbaMainRedirect key={contactId} wobbaId={contactId} />;
}

/** Without an id it leads to the default persona. */
export function WobbaMainRedirect({ wobbaId }: { wobbaId?: string }) {
  const { hasAppAccess } = useAuth();
  const machineId = useWobbaMachineId();
  const isFocused = useIsFocused();
  const [target, setTarget] = useState<string | null>(null);

  useEffect(() => {
    if (!hasAppAccess || !machineId) return;
    let isCurrent = true;
    void mainConversationHref(machineId, wobbaId).then((href) => {
      if (isCurrent) setTarget(href);
    });
    return () => {
      isCurrent = false;
    };
  }, [hasAppAccess, machineId, wobbaId]);

  useEffect(() => {
    if (!target || !isFocused) return;
    if (target === '/') router.dismissTo('/');
    else router.replace(target);
  }, [target, isFocused]);

  return hasAppAccess ? <ScreenWaiting testID="opening-wobba" /> : <BrowserAuthEntry />;
}

/** A persona that is gone leads to the default one, and a machine that opens neither to the home. */
function mainConversationHref(machineId: string, wobbaId: string | undefined): Promise<string> {
  return openWobba(machineId, wobbaId)
    .catch(() => openWobba(machineId))
    .then(
      ({ mainThreadId }) => wobbaMainHref(mainThreadId),
      () => '/',
    );
}
