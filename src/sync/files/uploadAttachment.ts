/** Moves a file from the app to a machine, where the agent finds it by its path. */
import { z } from 'zod';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { digestSha256 } from '@/encryption/digestSha256';
import { bytesToHex } from '@/encryption/hex';
import { invokeDesktopHost } from '@/platform/desktopHost';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { isTransientSocketFailure, UnansweredChange } from '@/utils/rpcError';
import {
  ATTACHMENT_CHUNK_BYTES,
  type ComposerAttachment,
  MAX_ATTACHMENT_BYTES,
} from '../attachments/composerAttachments';
import { askMachine, type MachineAnswer, throwIfRefused } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';

/** How often one call is sent again when the connection broke. The call itself waits until it is back. */
const RECONNECT_RETRIES = 3;

export type UploadAttachmentOptions = {
  sessionId?: string;
  /** Throws once nothing must be written to the machine any more. */
  beforeWrite?: () => void;
  /** Called with the part that is done, up to 1. */
  onProgress?: (progress: number) => void;
};

const UploadedAttachmentSchema = z.object({ objectId: z.string(), path: z.string(), size: z.number() });

export type UploadedAttachment = z.infer<typeof UploadedAttachmentSchema>;

type SentFile = Pick<ComposerAttachment, 'name' | 'size' | 'mime' | 'data' | 'path'>;

export async function uploadAttachment(
  machineId: string,
  file: SentFile,
  { sessionId, beforeWrite = () => {}, onProgress = () => {} }: UploadAttachmentOptions = {},
): Promise<UploadedAttachment> {
  beforeWrite();
  refuseOversize(file.size);
  const bytes = await readBytes(file);
  refuseOversize(bytes.length);
  const hash = await digestSha256(bytes);

  /**
   * Repeats a call that the connection broke.
   * @param afterRefusal answers for a repeated call that is refused, perhaps because the first one has run
   */
  const ask = async (
    method: string,
    params: RpcParams,
    afterRefusal: (refusal: unknown) => MachineAnswer | Promise<MachineAnswer> = fail,
  ): Promise<MachineAnswer> => {
    for (let retries = 0; ; retries++) {
      beforeWrite();
      try {
        return throwIfRefused(await askMachine(machineId, method, params), `${method} failed`);
      } catch (error) {
        if (!isTransientSocketFailure(error)) return (retries > 0 ? afterRefusal : fail)(error);
        if (retries === RECONNECT_RETRIES) throw withoutDoubt(error);
      }
    }
  };
  const { name, mime } = file;
  const start = { name, size: bytes.length, mime, sha256: bytesToHex(hash), sessionId };

  const transfer = async (): Promise<MachineAnswer> => {
    const { uploadId, alreadyPresent } = await ask('attachment-begin-upload', start);
    if (alreadyPresent === true) {
      onProgress(1);
    } else {
      const chunks = Math.max(1, Math.ceil(bytes.length / ATTACHMENT_CHUNK_BYTES));
      for (let seq = 0; seq < chunks; seq++) {
        const chunk = bytes.subarray(seq * ATTACHMENT_CHUNK_BYTES, (seq + 1) * ATTACHMENT_CHUNK_BYTES);
        await ask('attachment-put-chunk', { uploadId, seq, data: encodeBase64(chunk) }, (refusal) =>
          chunkAlreadyApplied(refusal, seq) ? {} : fail(refusal),
        );
        onProgress((seq + 1) / chunks);
      }
    }
    // A machine may have forgotten an upload that it has finished. It has the bytes, so they aren't sent again.
    return ask('attachment-commit', { uploadId }, transfer);
  };
  return UploadedAttachmentSchema.parse(await transfer());
}

function fail(error: unknown): never {
  throw error;
}

/** A file that the machine may or may not have can be uploaded again without harm, so this is a plain failure. */
function withoutDoubt(error: unknown): unknown {
  return error instanceof UnansweredChange ? (error.cause ?? error) : error;
}

/** An earlier attempt has reached the machine, and only its answer was lost. */
function chunkAlreadyApplied(error: unknown, seq: number): boolean {
  const [, expected, got] = /out-of-order chunk: expected seq (\d+), got (\d+)/.exec(errorText(error)) ?? [];
  return Number(got) === seq && Number(expected) === seq + 1;
}

function refuseOversize(size: number): void {
  if (size <= MAX_ATTACHMENT_BYTES) return;
  throw new Error(t('i18nOther.remoteOversize', { limit: Math.floor(MAX_ATTACHMENT_BYTES / 1024 / 1024) }));
}

async function readBytes({ data, path }: SentFile): Promise<Uint8Array<ArrayBuffer>> {
  if (data !== undefined) return decodeBase64(data);
  if (!path) throw new Error('attachment has neither inline bytes nor a local path');
  return decodeBase64(await invokeDesktopHost<string>('read_file_base64', { path }));
}
