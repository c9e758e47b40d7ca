/** Makes a machine trust this device, once the same code has been compared on both. */
import { z } from 'zod';
import { bytesToHex } from '@/encryption/hex';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { sha256Hex } from '@/encryption/sha256';
import { PresentationFailure } from '@/text/presentationFailure';
import { asJsonObject } from '@/utils/json';
import { pause } from '@/utils/pause';
import { isTransientSocketFailure, isUnansweredChange, refusalError } from '@/utils/rpcError';
import type { RpcParams } from '../socket/localHost';
import { type DeviceIdentity, type DeviceTrustStore, savePin } from './deviceIdentity';
import type { TrustRpc } from './secureInputHandshake';
import { sas } from './trustStatements';

export type PairingCancelToken = { cancelled: boolean };

type StartedPairing = {
  pairId: string;
  /** For the user to type on the machine. */
  code: string;
  /**
   * True once the machine is trusted in its turn. Whoever sits between the two could claim an approval that nobody gave:
   * `askAccepted` asks the user whether the machine took the code, and only then is its key pinned.
   */
  waitApproved(
    cancel: PairingCancelToken,
    askAccepted: () => Promise<boolean>,
    pauseMs?: number,
  ): Promise<boolean>;
};

const NONCE_BYTES = 32;
const POLL_MS = 1500;

const StartedSchema = z.object({
  pairId: z.string().min(1),
  machineId: z.string(),
  hostPublicKey: z.string(),
  hostNonce: z.string(),
});
const RevealedSchema = z.object({ sas: z.string() });
const StatusSchema = z.object({ state: z.string() });

/** The connection may drop while the user types the code on the machine, where it stays valid. */
function stillAwaited(failure: unknown): z.infer<typeof StatusSchema> {
  if (isTransientSocketFailure(failure)) return { state: 'awaiting-approval' };
  throw failure;
}

export async function startPairing(
  rpc: TrustRpc,
  store: DeviceTrustStore,
  identity: DeviceIdentity,
  machineId: string,
  accountId: string,
  deviceName: string,
): Promise<StartedPairing> {
  const ask = async <Data>(method: string, params: RpcParams, schema: z.ZodType<Data>): Promise<Data> => {
    const answer = await rpc(method, params).catch((failure: unknown) => {
      // Without its code nobody can approve a pairing, so a lost answer is a plain failure here.
      throw isUnansweredChange(failure) ? new PresentationFailure('i18nFinal.pairingFailed') : failure;
    });
    const { success, data, error } = asJsonObject(answer);
    const read = schema.safeParse(data);
    if (success === true && read.success) return read.data;
    throw typeof error === 'string' && error
      ? refusalError(error)
      : new PresentationFailure('i18nFinal.pairingFailed');
  };

  // The machine gets only the nonce's digest before it shows its own nonce, so that neither side can choose the code.
  const nonce = secureRandomBytes(NONCE_BYTES);
  const deviceNonce = bytesToHex(nonce);
  const { deviceId, publicKey: devicePublicKey } = identity;
  const started = await ask(
    'device-trust-pair-start',
    { deviceId, devicePublicKey, deviceName, commitment: sha256Hex(nonce) },
    StartedSchema,
  );
  const { pairId, hostPublicKey, hostNonce } = started;
  if (started.machineId !== machineId) throw new PresentationFailure('i18nFinal.pairingTargetMismatch');
  const code = sas(hostPublicKey, devicePublicKey, hostNonce, deviceNonce);
  const revealed = await ask('device-trust-pair-reveal', { pairId, deviceNonce }, RevealedSchema);
  if (revealed.sas !== code) throw new PresentationFailure('i18nFinal.pairingCodeMismatch');

  return {
    pairId,
    code,
    async waitApproved(cancel, askAccepted, pauseMs = POLL_MS) {
      while (!cancel.cancelled) {
        const { state } = await ask('device-trust-pair-status', { pairId }, StatusSchema).catch(stillAwaited);
        if (state === 'approved') {
          if (!(await askAccepted()) || cancel.cancelled) return false;
          savePin(store, { machineId, accountId, hostPublicKey });
          return true;
        }
        if (state !== 'awaiting-approval') return false;
        await pause(pauseMs);
      }
      return false;
    },
  };
}
