import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { keepEntry } from '@/components/navigation/backTrail';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';

/** On phones, the home shows every conversation. This redirects to it. */
export function PhoneConversationRedirect({
  session = '',
  wobba,
  machineId,
}: {
  session?: string;
  wobba?: string;
  machineId: string | undefined;
}) {
  const isFocused = useIsFocused();
  useFirstScreenWaits();
  useEffect(() => {
    // A screen above this one must stay when the window becomes narrow.
    if (!isFocused) return;
    const params = { session, ...(wobba && { wobba }), ...(machineId && { machineId }) };
    // Runs in a separate task. Otherwise, the router would repeat the "back" that led here in the browser's history.
    const timer = setTimeout(() =>
      keepEntry(() => {
        // A link from another app may come while the user looks at another tab.
        useWobbaTabStore.getState().setTab('home');
        router.dismissTo({ pathname: '/', params });
        return 'dismissTo';
      }),
    );
    return () => clearTimeout(timer);
  }, [isFocused, session, wobba, machineId]);
  return null;
}
