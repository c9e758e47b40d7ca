/** Files that the composer and the outbox hold for a message. */
import { z } from 'zod';
import { optionalNumber, optionalText } from '@/utils/lenient';
import { basename, isImageName, mimeForName } from './fileNames';

/** The largest file that is sent. */
export const MAX_ATTACHMENT_BYTES = 10 * 1024 * 1024;
/** An upload sends a file in pieces of this size. */
export const ATTACHMENT_CHUNK_BYTES = 512 * 1024;

const AttachmentTransferSchema = z.discriminatedUnion('state', [
  /** New, or nothing to upload. */
  z.object({ state: z.literal('ready') }),
  /** The machine can't be reached now. */
  z.object({ state: z.literal('waiting') }),
  /** `progress` goes from 0 to 1. */
  z.object({ state: z.literal('uploading'), progress: z.number().catch(0) }),
  /** `remotePath` is where the machine put the file. */
  z.object({
    state: z.literal('done'),
    remotePath: z.string().catch(''),
    progress: optionalNumber,
  }),
  z.object({ state: z.literal('failed'), error: z.string().catch('') }),
]);

export type AttachmentTransfer = z.infer<typeof AttachmentTransferSchema>;

const ComposerAttachmentSchema = z
  .object({
    id: z.string().min(1),
    name: z.string().min(1),
    mime: optionalText,
    /** Bytes; 0 when unknown. */
    size: z.number().catch(0),
    kind: z.enum(['image', 'file']).catch('file'),
    /** Set on a file that was picked by its path. */
    path: optionalText,
    /** The bytes in Base64, until they are uploaded. */
    data: optionalText,
    /** The preview that the composer shows; it also pairs the attachment with an inline image. */
    thumbUri: optionalText,
    transfer: AttachmentTransferSchema.catch({ state: 'ready' }),
  })
  .transform((attachment) => ({ ...attachment, mime: attachment.mime ?? mimeForName(attachment.name) }));

export type ComposerAttachment = z.infer<typeof ComposerAttachmentSchema>;

/** Where a file's bytes or preview are at hand on this device. */
type LocalCopy = Pick<ComposerAttachment, 'data' | 'thumbUri'> & { size?: number };

/** A file that was picked on this device. */
export function attachmentFromFile({
  id,
  name,
  mime,
  size = 0,
  data,
  thumbUri,
}: LocalCopy & { id: string; name: string; mime?: string }): ComposerAttachment {
  const kind = isImageName(name) || mime?.startsWith('image/') ? 'image' : 'file';
  return {
    id,
    name,
    mime: mime || mimeForName(name),
    size,
    kind,
    data,
    thumbUri,
    transfer: { state: 'ready' },
  };
}

/** A file that lies on the machine already. */
export function attachmentFromPath({
  id,
  path,
  size = 0,
  data,
  thumbUri,
}: LocalCopy & { id: string; path: string }): ComposerAttachment {
  return { ...attachmentFromFile({ id, name: basename(path), size, data, thumbUri }), path };
}

/** The path under which the agent finds the file; none after a failed upload. */
export function effectiveAttachmentPath({ path, transfer }: ComposerAttachment): string | undefined {
  if (transfer.state === 'failed') return undefined;
  return (transfer.state === 'done' && transfer.remotePath) || path;
}

export function attachmentsInFlight(attachments: readonly ComposerAttachment[]): boolean {
  return attachments.some(({ transfer }) => transfer.state === 'uploading');
}

export function attachmentsSendable(attachments: readonly ComposerAttachment[]): boolean {
  return attachments.every(({ transfer }) => transfer.state === 'ready' || transfer.state === 'done');
}

/** Reads what an outbox message kept; an entry without an id or a name is dropped. */
export function normalizeAttachments(value: unknown): ComposerAttachment[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((entry) => ComposerAttachmentSchema.safeParse(entry).data ?? []);
}
