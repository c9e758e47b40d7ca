import { openAuthSessionAsync, WebBrowserResultType } from 'expo-web-browser';
import { Linking } from 'react-native';
import type { SignInBrowserOutcome } from './signInBrowser';

export async function openSignInBrowser(url: string, returnUrl: string): Promise<SignInBrowserOutcome> {
  const result = await openAuthSessionAsync(url, returnUrl);
  switch (result.type) {
    case 'success':
      return { type: 'success', url: result.url };
    case WebBrowserResultType.CANCEL:
      return { type: 'cancel' };
    case WebBrowserResultType.DISMISS:
      return { type: 'dismiss' };
    case WebBrowserResultType.LOCKED:
      return { type: 'locked' };
    default:
      return { type: 'other' };
  }
}

export function listenAppLinks(listener: (url: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}
