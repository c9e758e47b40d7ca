import type { AuthTokens } from '@/auth/credentials';
import { LocalizedAuthError } from './presentationError';

/** No package holds Apple's own authentication, so it always fails and no screen offers it. */
export function signInWithApple(): Promise<AuthTokens> {
  return Promise.reject(new LocalizedAuthError('appleIosOnly'));
}
