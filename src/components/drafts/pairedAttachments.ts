/** Pairs each image within a message with a copy as a file on the machine. Both have the same id. */
import { attachmentFromFile, type ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { base64Size, basename } from '@/sync/attachments/fileNames';
import { isSyntheticClipboardImageName } from '@/utils/pasteImages';

const EXTENSIONS = new Map([
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/gif', 'gif'],
  ['image/heic', 'heic'],
]);

let untagged = 0;

export function pairedAttachmentFileName({ name, media_type }: ComposerImage, unnamed: string): string {
  const given = name && !isSyntheticClipboardImageName(name) ? basename(name).trim() : '';
  return `${given.replace(/\.[^.]*$/, '') || unnamed}.${EXTENSIONS.get(media_type) ?? 'jpg'}`;
}

export function pairedAttachmentForImage(
  image: ComposerImage,
  id: string,
  now = Date.now(),
): ComposerAttachment {
  const { data, media_type: mime, uri: thumbUri } = image;
  const tag = id.replace(/[^a-z0-9]/gi, '').slice(0, 6) || ++untagged;
  const name = pairedAttachmentFileName(image, `image-${now}-${tag}`);
  return attachmentFromFile({ id, name, mime, size: base64Size(data), data, thumbUri });
}

/** An image without an id is recognised by its preview. */
export function imagesAfterAttachmentRemoved(
  images: readonly ComposerImage[],
  removed: ComposerAttachment | undefined,
): ComposerImage[] {
  const paired =
    removed &&
    (images.find(({ id }) => id === removed.id) ??
      images.find(({ id, uri }) => !id && !!removed.thumbUri && uri === removed.thumbUri));
  return images.filter((image) => image !== paired);
}
