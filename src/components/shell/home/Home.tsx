/*
 * Shows the home to users with app access and the sign-in entry to others.
 */
import { useAuth } from '@/auth/AuthContext';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { LoadedHome } from '../signedInViews';

export function Home() {
  return useAuth().hasAppAccess ? <LoadedHome /> : <BrowserAuthEntry />;
}
