import { useAuth } from '@/auth/AuthContext';

/** Whether an account is signed in on this device. */
export function useIsSignedIn(): boolean {
  return !!useAuth().credentials?.accessToken.trim();
}
