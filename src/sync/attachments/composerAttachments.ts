/** Files that the composer and the outbox hold for a message. */

export type AttachmentTransfer =
  | { state: 'ready' }
  | { state: 'uploading'; progress: number }
  | { state: 'done'; remotePath: string; progress?: number }
  | { state: 'failed'; error: string };

export type ComposerAttachment = {
  id: string;
  name: string;
  mime: string;
  /** Bytes; 0 when unknown. */
  size: number;
  kind: 'image' | 'file';
  /** Of a file that was picked by its path. */
  path?: string;
  /** The bytes in Base64, until they are uploaded. */
  data?: string;
  /** The preview that the composer shows; it also pairs the attachment with an inline image. */
  thumbUri?: string;
  transfer: AttachmentTransfer;
};
