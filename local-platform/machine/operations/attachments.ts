/*
 * Serves the pictures attached to messages and takes in uploads. Both ways of reading go through
 * `find` and differ in delivery: one returns the bytes in the answer, the other an address from
 * `relay`. An upload is begun first, then filled chunk by chunk under its `uploadId`, and
 * committed last.
 */
import { z } from 'zod';
import { type MachineParts, type Operations, operation, sessionOperation } from './operation';

const AttachmentSchema = z.object({ messageId: z.string(), objectId: z.string() });
const NOT_FOUND = { success: false, error: 'attachment not found' };

export const attachmentOperations = ({ sessions, objects, relay }: MachineParts): Operations => {
  const find = (sessionId: string, { messageId, objectId }: z.infer<typeof AttachmentSchema>) => {
    const transcript = sessions.transcript(sessionId);
    // The object must be attached to this very message; knowing its id is not enough to read it.
    const row = transcript.at(transcript.indexOf(messageId));
    const attachment = row?.attachments?.find((candidate) => candidate.object_id === objectId);
    const bytes = attachment ? objects.readPicture(objectId) : null;
    return bytes && { bytes, mime: attachment?.mime_type ?? 'image/png' };
  };

  const readAttachment = sessionOperation(
    AttachmentSchema.extend({ maxBytes: z.number().optional() }),
    (sessionId, { maxBytes, ...attachment }) => {
      const found = find(sessionId, attachment);
      if (!found) return NOT_FOUND;
      const { bytes, mime } = found;
      // The limit applies to the raw bytes, and a size equal to it still passes. Base64 makes the
      // answer a third longer: 3,000 bytes become 4,000 characters. The refusal names the size, so
      // the caller can choose another way.
      if (maxBytes !== undefined && bytes.length > maxBytes) {
        return {
          success: false,
          code: 'too_large',
          size: bytes.length,
          error: 'the attachment is too large',
        };
      }
      return {
        success: true,
        content: bytes.toString('base64'),
        mimeType: mime,
        size: bytes.length,
      };
    },
  );

  // One operation under two names, so both give the same answers.
  return {
    readAttachment,
    'session-read-attachment': readAttachment,

    'session-attachment-stream-open': sessionOperation(AttachmentSchema, (sessionId, attachment) => {
      const found = find(sessionId, attachment);
      if (!found) return NOT_FOUND;
      const { bytes, mime } = found;
      return { success: true, url: relay(bytes, mime), size: bytes.length, mime };
    }),

    'attachment-begin-upload': operation(
      z.object({ name: z.string().min(1), size: z.number(), sha256: z.string().regex(/^[0-9a-f]{64}$/) }),
      (upload) => objects.beginUpload(upload),
    ),

    'attachment-put-chunk': operation(
      z.object({ uploadId: z.string(), seq: z.number(), data: z.string() }),
      ({ uploadId, seq, data }) => {
        objects.putChunk(uploadId, seq, data);
        return { success: true };
      },
    ),

    'attachment-commit': operation(z.object({ uploadId: z.string() }), ({ uploadId }) =>
      objects.commitUpload(uploadId),
    ),
  };
};
