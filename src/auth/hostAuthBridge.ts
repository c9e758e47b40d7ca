/** Turns the local host's two auth events into notifications for whoever holds the sign-in state. */
import { hasLocalDaemon } from '@/platform/localDaemon';
import { errorText } from '@/utils/errorText';
import { authTrace } from './authLog';
import { clearCredentials } from './clearCredentials';
import type { AuthCredentials } from './credentials';
import { credentialsFromHostRecord } from './hostAuthStore';
import { saveCredentialsLocal } from './tokenStorage';

type Listener<T> = (value: T) => void;

export const HOST_REQUIRES_LOGIN = 'host_requires_login';

const rotationListeners = new Set<Listener<AuthCredentials>>();
const loginListeners = new Set<Listener<string>>();

export function onTokensRotated(listener: Listener<AuthCredentials>): () => void {
  return register(rotationListeners, listener);
}

export function onHostRequireLogin(listener: Listener<string>): () => void {
  return register(loginListeners, listener);
}

/** The host has renewed the tokens and holds the new ones already. */
export async function notifyTokensRotated(payload: unknown): Promise<void> {
  if (!hasLocalDaemon()) return;
  const credentials = credentialsFromHostRecord(payload);
  if (!credentials) return;
  try {
    await saveCredentialsLocal(credentials);
  } catch {
    // A later sign-in or sign-out has overtaken this rotation.
    return;
  }
  notify(rotationListeners, credentials);
}

/** The host can't go on without a new sign-in. */
export async function notifyRequireLogin(): Promise<void> {
  if (!hasLocalDaemon()) return;
  try {
    await clearCredentials();
  } catch (error) {
    authTrace(`[auth] credentials not wiped everywhere: ${errorText(error)}`);
  }
  notify(loginListeners, HOST_REQUIRES_LOGIN);
}

function register<T>(listeners: Set<Listener<T>>, listener: Listener<T>): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function notify<T>(listeners: ReadonlySet<Listener<T>>, value: T): void {
  for (const listener of [...listeners]) {
    try {
      listener(value);
    } catch (error) {
      authTrace(`[auth] listener failed: ${errorText(error)}`);
    }
  }
}
