import { router } from 'expo-router';
import { useEffect } from 'react';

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
  useEffect(() => {
    router.dismissTo({
      pathname: '/',
      params: { session, ...(wobba && { wobba }), ...(machineId && { machineId }) },
    });
  }, [session, wobba, machineId]);
  return null;
}
