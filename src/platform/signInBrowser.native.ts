/*
 * Runs a sign-in in the system's browser session and maps the result to the app's own outcomes. A
 * stored marker spans the session, so that the next start can tell whether the app ended during
 * it.
 */
import { openAuthSessionAsync, WebBrowserResultType } from 'expo-web-browser';
import { Linking } from 'react-native';
import { openKeyValueStore } from './keyValueStore';
import type { SignInBrowserOutcome } from './signInBrowser';

/** Contains the key while the browser is open. Android may end the app behind it to free memory. */
const store = openKeyValueStore('sign-in-browser');
const OPEN_KEY = 'open';

/**
 * Has to be read before the next line deletes the marker, which is why one start only reports it.
 */
export const endedDuringSignIn: boolean = store.getString(OPEN_KEY) !== undefined;
store.delete(OPEN_KEY);

export async function openSignInBrowser(url: string, returnUrl: string): Promise<SignInBrowserOutcome> {
  // Stored before the browser opens. The `finally` removes it on failure too, so it stays only if
  // the app ends first.
  store.set(OPEN_KEY, 'yes');
  const result = await openAuthSessionAsync(url, returnUrl).finally(() => store.delete(OPEN_KEY));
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
