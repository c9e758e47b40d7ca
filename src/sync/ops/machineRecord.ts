/** What the server keeps of a machine: its name, which other writers may be changing too, and the machine's place in the account. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { optionalNumber, optionalText } from '@/utils/lenient';
import { mayHaveRun } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { Encryption } from '../engine/codec';
import { captureAccount } from '../server/captureAccount';
import type { MachineMetadata } from '../session/machineMetadata';
import { foldFailure, type MachineAnswer } from './envelope';

const UPDATE_FAILED = 'Failed to update machine metadata';

const AcknowledgementSchema = z
  .object({
    /** "success", "version-mismatch" when another writer was first, or another word for a failure. */
    result: optionalText,
    version: optionalNumber,
    /** Encoded as text, like all that the server keeps of a machine. */
    metadata: optionalText,
    message: optionalText,
  })
  .catch({});

const codecs = new Encryption();

/**
 * Writes the whole metadata. When another writer was first, only the display name is laid over what that one wrote:
 * it is all that the app changes.
 */
export async function machineUpdateMetadata(
  machineId: string,
  metadata: MachineMetadata,
  expectedVersion: number,
  attempts = 3,
): Promise<{ version?: number; metadata?: string }> {
  const isSameAccount = captureAccount();
  const codec = codecs.getMachineEncryption(machineId);
  const { displayName } = metadata;
  let written: Readonly<Record<string, unknown>> = metadata;
  let baseVersion = expectedVersion;
  for (let attempt = 0; attempt < attempts; attempt += 1) {
    const change = { machineId, metadata: await codec.encryptRaw(written), expectedVersion: baseVersion };
    const send = () => apiSocket.emitWithAck('machine-update-metadata', change);
    const acknowledgement = AcknowledgementSchema.parse(
      await send().catch(async (error: unknown) => {
        if (!mayHaveRun(error)) throw error;
        await apiSocket.waitForSocketConnected();
        if (!isSameAccount()) throw error;
        // The version keeps a second write from doing harm.
        return send();
      }),
    );
    const { result, version, message } = acknowledgement;
    if (result === 'success') return { version, metadata: acknowledgement.metadata };
    if (result !== 'version-mismatch' || version === undefined) throw new Error(message || UPDATE_FAILED);
    // Read without a schema: fields that only newer machines know must stay.
    const current = await codec.decryptRaw(acknowledgement.metadata);
    if (!isJsonObject(current)) throw new Error(`${UPDATE_FAILED}: the current one can't be read`);
    written = { ...current, displayName };
    baseVersion = version;
  }
  throw new Error(`Failed to update after ${attempts} retries due to version conflicts`);
}

/** Takes the machine out of the account. */
export function machineDelete(machineId: string): Promise<MachineAnswer> {
  return foldFailure(
    async () => {
      const url = `/v1/machines/${encodeURIComponent(machineId)}`;
      const response = await apiSocket.request(url, { method: 'DELETE' });
      if (response.ok) return { success: true };
      return { success: false, message: (await response.text()) || 'Failed to delete machine' };
    },
    (message) => ({ success: false, message }),
  );
}
