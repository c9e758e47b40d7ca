/** Moves a file from the app to a machine, where the agent finds it by its path. */
import { z } from 'zod';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import { digestSha256 } from '@/encryption/digestSha256';
import { bytesToHex } from '@/encryption/hex';
import { invokeDesktopHost } from '@/platform/desktopHost';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { isTransientSocketFailure } from '@/utils/rpcError';
import {
  ATTACHMENT_CHUNK_BYTES,
  type ComposerAttachment,
  MAX_ATTACHMENT_BYTES,
} from '../attachments/composerAttachments';
import { askMachine, throwIfRefused } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';

/** How often one chunk is sent again when the connection broke. The call itself waits until it is back. */
export const CHUNK_RECONNECT_RETRIES = 3;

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

type Ask = (method: string, params: RpcParams) => Promise<Readonly<Record<string, unknown>>>;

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

  const ask: Ask = async (method, params) => {
    beforeWrite();
    return throwIfRefused(await askMachine(machineId, method, params), `${method} failed`);
  };
  const { name, mime } = file;
  const start = { name, size: bytes.length, mime, sha256: bytesToHex(hash), sessionId };
  const { uploadId, alreadyPresent } = await ask('attachment-begin-upload', start);
  if (alreadyPresent === true) {
    onProgress(1);
  } else {
    const chunks = Math.max(1, Math.ceil(bytes.length / ATTACHMENT_CHUNK_BYTES));
    for (let seq = 0; seq < chunks; seq++) {
      const chunk = bytes.subarray(seq * ATTACHMENT_CHUNK_BYTES, (seq + 1) * ATTACHMENT_CHUNK_BYTES);
      await putChunk(ask, { uploadId, seq, data: encodeBase64(chunk) });
      onProgress((seq + 1) / chunks);
    }
  }
  return UploadedAttachmentSchema.parse(await ask('attachment-commit', { uploadId }));
}

async function putChunk(ask: Ask, chunk: { uploadId: unknown; seq: number; data: string }): Promise<void> {
  for (let retries = 0; ; retries++) {
    try {
      await ask('attachment-put-chunk', chunk);
      return;
    } catch (error) {
      if (retries > 0 && chunkAlreadyApplied(error, chunk.seq)) return;
      if (retries === CHUNK_RECONNECT_RETRIES || !isTransientSocketFailure(error)) throw error;
    }
  }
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
