import { router, useFocusEffect } from 'expo-router';
import { useAuth } from '@/auth/AuthContext';

/**
 * For a page that is nothing without a sign-in. Another tab may end it, and a page is loaded again at its own address
 * after a sign-out; the way to sign in stands at the home.
 */
export function useHomeWhenSignedOut(): void {
  const { hasAppAccess } = useAuth();
  useFocusEffect(() => {
    if (!hasAppAccess) router.dismissTo('/');
  });
}
