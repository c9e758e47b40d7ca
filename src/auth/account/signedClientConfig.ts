/**
 * The signed defaults of a private server. They are fetched and checked before the user is asked about the server
 * (staged), and handed to the local daemon when the change goes ahead (committed).
 */
import { buildSetting } from '@/config/buildSettings';
import {
  type EnvelopeFault,
  type SignedClientConfigEnvelope,
  validateClientConfigEnvelope,
} from '@/config/clientConfigFormat';
import { decodeBase64 } from '@/encryption/base64';
import { publicFetch } from '@/net/publicFetch';
import { parseUrl, serverSchemeAllowed, serverSchemeError } from '@/sync/server/endpointPolicy';
import { subscribeServerConfig } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { elapsedSince } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { asJsonObject, textOf } from '@/utils/json';
import { isTauri } from '@/utils/tauri';
import type { PresentationError } from './presentationError';

/** The document or the server's address was refused. */
export class ClientConfigError extends Error {
  override name = 'ClientConfigError';
}

/** An error whose text is in the user's language. */
export class LocalClientConfigError extends ClientConfigError {
  override name = 'LocalClientConfigError';

  constructor(readonly key: 'i18nFinal.configJson' | 'i18nFinal.configModels') {
    super();
  }

  override get message(): string {
    return t(this.key);
  }
}

/** The server did not answer. */
export class ClientConfigNetworkError extends ClientConfigError {
  override name = 'ClientConfigNetworkError';
}

const STAGED_LIFE_MS = 300_000;

const FAULT_MESSAGES: Record<Exclude<EnvelopeFault, 'invalidModels'>, string> = {
  malformed: 'Malformed signed client configuration',
  unsupported: 'Unsupported or expired client configuration',
  foreignMarketplace: 'Marketplace URL must be same-origin with the configured server',
};

const staged = new Map<string, { envelope: SignedClientConfigEnvelope; stagedAt: number }>();

subscribeServerConfig(onServerOriginChanged);

/** Resolves to the verified payload, or null when the server publishes none. */
export async function stageClientConfigCandidate(
  serverUrl: string,
  signal?: AbortSignal,
): Promise<SignedClientConfigEnvelope['payload'] | null> {
  const origin = serverOrigin(serverUrl);
  staged.delete(origin);
  const text = await download(origin, signal);
  if (text === null) return null;
  const verdict = validateClientConfigEnvelope(parseDocument(text), origin, Date.now());
  if (!verdict.valid) {
    throw verdict.fault === 'invalidModels'
      ? new LocalClientConfigError('i18nFinal.configModels')
      : new ClientConfigError(FAULT_MESSAGES[verdict.fault]);
  }
  await verifySignature(verdict.signedText, verdict.envelope.signature);
  staged.set(origin, { envelope: verdict.envelope, stagedAt: Date.now() });
  return verdict.envelope.payload;
}

/** `onSuccess` runs once the daemon has received the staged configuration, if there is one. False when it is too old. */
export async function commitStagedClientConfig(serverUrl: string, onSuccess?: () => void): Promise<boolean> {
  const origin = serverOrigin(serverUrl);
  const entry = staged.get(origin);
  staged.delete(origin);
  if (entry) {
    if (elapsedSince(entry.stagedAt) > STAGED_LIFE_MS) return false;
    await handToDaemon(origin, entry.envelope);
  }
  onSuccess?.();
  return true;
}

export function onServerOriginChanged(): void {
  staged.clear();
}

/** The error that screens show for a refused configuration; null for a failure of the connection. */
export function configRejection(failure: unknown): PresentationError | null {
  if (!(failure instanceof ClientConfigError) || failure instanceof ClientConfigNetworkError) return null;
  const error =
    failure instanceof LocalClientConfigError ? new PresentationFailure(failure.key) : failure.message;
  return { key: 'i18nAuth.serverConfigError', error };
}

function serverOrigin(text: string): string {
  const url = parseUrl(text.trim());
  if (!url) throw new ClientConfigError('Server URL is invalid');
  if (url.username || url.password || url.search || url.hash || url.pathname.length > 1) {
    throw new ClientConfigError('Server URL must be an origin without credentials, path, query, or fragment');
  }
  if (!serverSchemeAllowed(url.protocol, url.hostname)) throw new ClientConfigError(serverSchemeError());
  return url.origin.toLowerCase();
}

async function download(origin: string, signal?: AbortSignal): Promise<string | null> {
  const unreachable = (failure: unknown): never => {
    throw new ClientConfigNetworkError(
      `Unable to reach client configuration endpoint: ${errorText(failure)}`,
    );
  };
  const response = await publicFetch(`${origin}/public/client-config`, { signal }).catch(unreachable);
  if (response.status === 404 || response.status === 204) return null;
  if (!response.ok) throw new ClientConfigError(`Client configuration returned HTTP ${response.status}`);
  return response.text().catch(unreachable);
}

function parseDocument(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new LocalClientConfigError('i18nFinal.configJson');
  }
}

async function verifySignature(signedText: string, signature: string): Promise<void> {
  const key = buildSetting('NORVO_CLIENT_CONFIG_PUBLIC_KEY');
  if (!key)
    throw new ClientConfigError('Dedicated client configuration public key is not baked into this build');
  const { verifyEd25519 } = await import('@/encryption/signatures');
  if (!verifyEd25519(new TextEncoder().encode(signedText), bytesOf(signature), bytesOf(key))) {
    throw new ClientConfigError('Client configuration signature is invalid');
  }
}

/** Empty for invalid Base64, which is then neither a key nor a signature. */
function bytesOf(base64: string): Uint8Array {
  try {
    return decodeBase64(base64);
  } catch {
    return new Uint8Array();
  }
}

async function handToDaemon(origin: string, envelope: SignedClientConfigEnvelope): Promise<void> {
  if (!isTauri()) throw new ClientConfigError('Server defaults can only be imported into a local daemon');
  const { rpcCall } = await import('@/rpc/client');
  const answer = asJsonObject(await rpcCall('apply-server-market-defaults', { origin, envelope }, 'local'));
  if (answer.success !== true) {
    throw new ClientConfigError(textOf(answer.error) || 'Daemon rejected signed server configuration');
  }
}
