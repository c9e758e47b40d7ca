/** What reading an attachment of a message gives. */

/** A small rendition, or the attachment itself. */
export type AttachmentVariant = 'thumb' | 'full';

export type AttachmentReadResult = {
  success: boolean;
  /** The bytes in Base64, or else the address of a copy on this device. */
  content?: string;
  uri?: string;
  mimeType?: string;
  size?: number;
  code?: string;
  error?: string;
};

export const ATTACHMENT_ABORTED_ERROR = 'aborted';

/** For a read that nobody waits for any more. */
export const ABORTED_READ: AttachmentReadResult = { success: false, error: ATTACHMENT_ABORTED_ERROR };
