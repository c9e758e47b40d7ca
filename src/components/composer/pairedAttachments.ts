/** An image that travels inside a message also lies on the machine as a file. The two have the same id. */
import { attachmentFromFile, type ComposerAttachment } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { basename } from '@/sync/attachments/fileNames';

const EXTENSIONS = new Map([
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/gif', 'gif'],
  ['image/heic', 'heic'],
]);

/** The image's own name is kept: whoever makes the image gives it none that only a clipboard made up. */
export function pairedAttachmentFileName({ name, media_type }: ComposerImage, unnamed: string): string {
  const given = basename(name ?? '').trim();
  return `${given.replace(/\.[^.]*$/, '') || unnamed}.${EXTENSIONS.get(media_type) ?? 'jpg'}`;
}

export function pairedAttachmentForImage(
  image: ComposerImage,
  id: string,
  now = Date.now(),
): ComposerAttachment {
  const { data, media_type: mime, uri: thumbUri } = image;
  const tag = id.replace(/[^a-z0-9]/gi, '').slice(0, 6);
  const name = pairedAttachmentFileName(image, `image-${now}-${tag}`);
  return attachmentFromFile({ id, name, mime, size: Math.floor((data.length * 3) / 4), data, thumbUri });
}

export function imagesAfterAttachmentRemoved(
  images: readonly ComposerImage[],
  removed: ComposerAttachment | undefined,
): ComposerImage[] {
  return images.filter(({ id }) => !removed || id !== removed.id);
}
