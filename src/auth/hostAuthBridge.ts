/** Turns the local host's two auth events into notifications for the owner of the sign-in state. */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { errorText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { authTrace } from './authLog';
import { clearCredentials } from './clearCredentials';
import type { AuthCredentials } from './credentials';
import { credentialsFromHostRecord } from './hostAuthStore';
import { restoreAccount } from './signInOut';
import { saveCredentialsLocal } from './tokenStorage';

type Listener<T> = (value: T) => void;

const HOST_REQUIRES_LOGIN = 'host_requires_login';

const rotationListeners = createListeners<[AuthCredentials]>('token rotation');
const loginListeners = createListeners<[reason: string]>('host sign-in');

export function onTokensRotated(listener: Listener<AuthCredentials>): () => void {
  return rotationListeners.subscribe(listener);
}

export function onHostRequireLogin(listener: Listener<string>): () => void {
  return loginListeners.subscribe(listener);
}

/** The host has renewed the tokens and has stored the new ones itself. */
export async function notifyTokensRotated(payload: unknown): Promise<void> {
  if (!hasLocalDaemon()) return;
  const credentials = credentialsFromHostRecord(payload);
  if (!credentials) return;
  try {
    // Somebody may have signed in with the host's command-line tool.
    if (!(await restoreAccount(credentials))) return;
    await saveCredentialsLocal(credentials);
  } catch (error) {
    authTrace(`[auth] rotated tokens not taken: ${errorText(error)}`);
    return;
  }
  rotationListeners.emit(credentials);
}

/** The host can't go on without a new sign-in. */
export async function notifyRequireLogin(): Promise<void> {
  if (!hasLocalDaemon()) return;
  try {
    await clearCredentials();
  } catch (error) {
    authTrace(`[auth] credentials not wiped everywhere: ${errorText(error)}`);
  }
  loginListeners.emit(HOST_REQUIRES_LOGIN);
}
