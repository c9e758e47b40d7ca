import { z } from 'zod';
import { type MachineParts, type Operations, operation, sessionOperation } from './operation';

export const attachmentOperations = ({ sessions, objects }: MachineParts): Operations => {
  const readAttachment = sessionOperation(
    z.object({ messageId: z.string(), objectId: z.string(), maxBytes: z.number().optional() }),
    (sessionId, { messageId, objectId, maxBytes }) => {
      const transcript = sessions.transcript(sessionId);
      const row = transcript.at(transcript.indexOf(messageId));
      const attachment = row?.attachments?.find((candidate) => candidate.object_id === objectId);
      const bytes = attachment ? objects.readPicture(objectId) : null;
      if (!bytes) return { success: false, error: 'attachment not found' };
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
        mimeType: attachment?.mime_type,
        size: bytes.length,
      };
    },
  );

  return {
    readAttachment,
    'session-read-attachment': readAttachment,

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
