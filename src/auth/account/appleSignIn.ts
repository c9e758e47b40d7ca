import type { AuthTokens } from '@/auth/credentials';
import { LocalizedAuthError } from './presentationError';

/** The app has no package for Apple's own authentication, so this always fails, and nothing calls it yet. */
export function signInWithApple(): Promise<AuthTokens> {
  return Promise.reject(new LocalizedAuthError('appleIosOnly'));
}
