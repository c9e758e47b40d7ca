/** Gets the one-time key to which a secret is sealed, and signs both steps where the machine has to know this device. */
import { z } from 'zod';
import { sha256Hex } from '@/encryption/sha256';
import { PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { failureText } from '@/utils/errorText';
import { optionalText } from '@/utils/lenient';
import { isUnansweredChange } from '@/utils/rpcError';
import { VAULT_PLUGIN_ID } from '../ops/profileCredentials';
import type { RpcParams } from '../socket/localHost';
import { type DeviceTrustStore, forgetPin, loadIdentity, loadPin, type MachinePin } from './deviceIdentity';
import { type DeviceAuth, signAuth, verifyIssuedKey } from './trustStatements';

/** Calls an operation on the machine that the secret is for; gives its answer as it came. */
export type TrustRpc = (method: string, params: RpcParams) => Promise<unknown>;

export type SecureInputHandshake = {
  challengeId: string;
  publicKey: string;
  /** The pin by which the request was signed and the key checked; null where none is needed. */
  signed: MachinePin | null;
};

export type SecureInputBegin =
  | ({ kind: 'ready' } & SecureInputHandshake)
  | { kind: 'needs-pairing' }
  | { kind: 'error'; message: UiFailure };

type SecureInputTarget = {
  rpc: TrustRpc;
  store: DeviceTrustStore;
  /** The machine is this computer. */
  local: boolean;
  machineId: string;
  /** The profile id of the signed-in account. */
  accountId: string | null;
  pluginId: string;
  action: string;
  now?: number;
};

const BeginAnswerSchema = z
  .object({
    success: z.unknown(),
    error: optionalText,
    data: z
      .object({ challengeId: optionalText, publicKey: optionalText, hostSignature: optionalText })
      .catch({}),
  })
  .catch({ success: false, data: {} });

const failed = (message: UiFailure): SecureInputBegin => ({ kind: 'error', message });

/** Never fails. */
export async function beginSecureInput(target: SecureInputTarget): Promise<SecureInputBegin> {
  const { rpc, store, local, machineId, accountId, pluginId, action, now } = target;
  const needsTrust = pluginId === VAULT_PLUGIN_ID && !local;
  let pin: MachinePin | null = null;
  let deviceAuth: DeviceAuth | undefined;
  if (needsTrust) {
    if (!accountId) return failed(new PresentationFailure('i18nFinal.vaultSignInRequired'));
    pin = loadPin(store, machineId, accountId);
    if (!pin) return { kind: 'needs-pairing' };
    deviceAuth = signAuth(loadIdentity(store), pin, 'secure-input-begin', [pluginId, action], now);
  }

  const params = { action, ...(deviceAuth && { deviceAuth }) };
  const answer = await rpc('plugin-rpc', { pluginId, method: 'platform.secureInput.begin', params }).catch(
    // A key that was requested in vain changes nothing, so a lost answer is a plain failure here.
    (error: unknown) => ({
      success: false,
      error: isUnansweredChange(error) ? undefined : failureText(error),
    }),
  );
  const { success, error, data } = BeginAnswerSchema.parse(answer);
  const { challengeId, publicKey, hostSignature } = data;
  if (success !== false && challengeId && publicKey) {
    const issued = { challengeId, publicKey, hostSignature };
    if (pin && !verifyIssuedKey(pin, issued, pluginId, action)) {
      return failed(new PresentationFailure('i18nFinal.secureIdentityMismatch'));
    }
    return { kind: 'ready', challengeId, publicKey, signed: pin };
  }
  if (!error) return failed(new PresentationFailure('i18nFinal.secureIdentityUnavailable'));
  if (pin && /not paired/i.test(error)) {
    forgetPin(store, pin.machineId, pin.accountId);
    return { kind: 'needs-pairing' };
  }
  return failed(error);
}

/** The signature that is sent with the sealed text; empty where the key was requested without one. */
export function submitAuth(
  store: DeviceTrustStore,
  { challengeId, signed }: Pick<SecureInputHandshake, 'challengeId' | 'signed'>,
  pluginId: string,
  sealed: string,
  now?: number,
): { deviceAuth?: DeviceAuth } {
  if (!signed) return {};
  const digest = sha256Hex(new TextEncoder().encode(sealed));
  const fields = [pluginId, challengeId, digest];
  return { deviceAuth: signAuth(loadIdentity(store), signed, 'secure-input-submit', fields, now) };
}
