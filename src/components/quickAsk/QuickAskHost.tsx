/** Provides the quick ask feature of this phone with the token of the signed-in user. Draws nothing. */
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
      // The next sign-in or start of the app tries again.
      frontendLog(`[quick-ask] no token for this phone: ${errorText(error)}`, 'warn');
    });
  }, [isSignedIn]);
  return null;
}
