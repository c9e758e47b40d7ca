/** An attachment as a machine stores it with a message of the user's; fields of the wrong type read as absent. */
import { z } from 'zod';
import { optionalNumber, optionalText } from '@/utils/lenient';

const PersistedAttachmentSchema = z.object({
  /** "image" or another text. */
  kind: optionalText,
  /** An object that the machine keeps; it is fetched by message id and object id. */
  object_id: optionalText,
  mime_type: optionalText,
  /** The bytes of a small image in Base64. */
  data: optionalText,
  /** The file's path on the machine, or a URL. */
  source: optionalText,
  name: optionalText,
  byte_size: optionalNumber,
});

export type PersistedAttachment = z.infer<typeof PersistedAttachmentSchema>;

export function readPersistedAttachments(value: unknown): PersistedAttachment[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((entry) => PersistedAttachmentSchema.safeParse(entry).data ?? []);
}
