import { useAuth } from '@/auth/AuthContext';
import { BrowserAuthEntry } from '@/auth/account/BrowserAuthEntry';
import { LoadedHome } from '../signedInViews';

export function Home() {
  return useAuth().hasAppAccess ? <LoadedHome /> : <BrowserAuthEntry />;
}
