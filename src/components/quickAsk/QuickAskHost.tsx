/** Gives the quick ask that is set up on this phone the token of whoever signs in. Draws nothing. */
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { isQuickAskSetUp, setUpQuickAsk } from '@/quickAsk/quickAskSetup';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

export function QuickAskHost(): null {
  const isSignedIn = !!useAuth().credentials?.userId;
  useEffect(() => {
    if (!isSignedIn || !isQuickAskSetUp()) return;
    setUpQuickAsk().catch((error) => {
      // The next sign-in or start tries again.
      frontendLog(`[quick-ask] no token for this phone: ${errorText(error)}`, 'warn');
    });
  }, [isSignedIn]);
  return null;
}
