/** Changes the ways of signing in to the account and its connected services, and deletes the account. */
import { type JsonAnswer, postJson, readJsonAnswer } from '@/auth/account/tokenAnswer';
import { asJsonObject, textOf } from '@/utils/json';
import { getServerUrl, isServerAvailable, requireServerUrl } from '../server/serverConfig';
import { askServer } from './askServer';
import { authedFetch } from './authedFetch';

/** The ways of signing in to the account. Neither GitHub nor an email address without a password counts as one. */
export type LoginMethods = { hasPassword: boolean; wechat: boolean; apple: boolean };

/** `pendingEmail` is an address that the user still has to confirm. */
type SetPasswordResult =
  { ok: true; email: string | null; pendingEmail: string | null } | { ok: false; error: string };

/** Whether another way to sign in is left. */
export function canUnbindLoginMethod(methods: LoginMethods, method: keyof LoginMethods): boolean {
  return Object.values({ ...methods, [method]: false }).includes(true);
}

export async function setAccountPassword(change: {
  password: string;
  /** For an account that has none yet. */
  email?: string;
  /** For an account that has a password. */
  currentPassword?: string;
}): Promise<SetPasswordResult> {
  const url = `${requireServerUrl()}/v1/account/password`;
  const { ok, status, answer } = await postJson(url, change, {}, authedFetch);
  if (!ok) return { ok, error: textOf(answer.error) || `http_${status}` };
  return { ok, email: textOf(answer.email) || null, pendingEmail: textOf(answer.pendingEmail) || null };
}

/** Resolves to the URL of the page on which the user links their WeChat account. */
export async function getWechatOAuthParams(): Promise<{ url: string }> {
  requireServerUrl();
  const failure = 'Failed to get WeChat OAuth params';
  const { url, refusal } = await askServer<{ url?: string; refusal?: string }>('/v1/connect/wechat/params', {
    failure,
    refusals: { 400: (answer) => ({ refusal: errorIn(answer) || 'WeChat OAuth not configured' }) },
    read: (answer) => ({ url: textOf(asJsonObject(answer).url) }),
  });
  if (!url) throw new Error(refusal ?? failure);
  return { url };
}

export function disconnectWechat(): Promise<void> {
  return changeConnection('/v1/connect/wechat', {
    method: 'DELETE',
    failure: 'Failed to disconnect WeChat',
    unconfirmed: 'Failed to disconnect WeChat account',
  });
}

export function disconnectGitHub(): Promise<void> {
  return disconnect('github', 'GitHub');
}

/** `service` is the id of a vendor of AI models. */
export function disconnectService(service: string): Promise<void> {
  return disconnect(service, service);
}

export function connectService(service: string, token: object): Promise<void> {
  return changeConnection(`/v1/connect/${encodeURIComponent(service)}/register`, {
    // The server keeps the token as a text.
    body: { token: JSON.stringify(token) },
    failure: `Failed to connect ${service}`,
    unconfirmed: `Failed to connect ${service} account`,
  });
}

export async function disconnectAppleAccount(): Promise<void> {
  const { ok, status } = await deleteOnce(`${requireServerUrl()}/v1/connect/apple`);
  if (!ok) throw new Error(`Apple unbinding failed (HTTP ${status})`);
}

export async function deleteAccount(): Promise<void> {
  if (!isServerAvailable()) throw new Error('Server unavailable');
  const { ok, status, answer } = await deleteOnce(`${getServerUrl()}/v1/account`);
  if (!ok) throw new Error(textOf(answer.error) || `Failed to delete account: ${status}`);
}

async function deleteOnce(url: string): Promise<JsonAnswer> {
  return readJsonAnswer(await authedFetch(url, { method: 'DELETE' }));
}

function disconnect(service: string, name: string): Promise<void> {
  return changeConnection(`/v1/connect/${encodeURIComponent(service)}`, {
    method: 'DELETE',
    failure: `Failed to disconnect ${name}`,
    unconfirmed: `Failed to disconnect ${name} account`,
    notFound: `${name} account not connected`,
  });
}

async function changeConnection(
  path: string,
  {
    unconfirmed,
    notFound,
    ...question
  }: { method?: 'DELETE'; body?: object; failure: string; unconfirmed: string; notFound?: string },
): Promise<void> {
  requireServerUrl();
  // A refusal is returned and thrown only here: a retry would not change it.
  const refusal = await askServer<string | null>(path, {
    ...question,
    refusals: notFound ? { 404: (answer) => errorIn(answer) || notFound } : {},
    read: (answer) => (asJsonObject(answer).success === true ? null : unconfirmed),
  });
  if (refusal !== null) throw new Error(refusal);
}

function errorIn(answer: unknown): string {
  return textOf(asJsonObject(answer).error);
}
