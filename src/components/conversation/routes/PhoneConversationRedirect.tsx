import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';

/** Where one screen shows at a time, the home shows every conversation: this leads back to it. */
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
    // A screen that lies over this one stays when the window turns narrow.
    if (!isFocused) return;
    const params = { session, ...(wobba && { wobba }), ...(machineId && { machineId }) };
    // In a task of its own, or the router would repeat the Back that led here in the browser's history.
    const timer = setTimeout(() => router.dismissTo({ pathname: '/', params }));
    return () => clearTimeout(timer);
  }, [isFocused, session, wobba, machineId]);
  return null;
}
