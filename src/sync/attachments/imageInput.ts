/** Makes the images that travel inside a message from pictures of any kind and size. */
import { encodeImage, type ImageSource, type PixelSize } from '@/platform/imageEncoder';
import { isSyntheticClipboardImageName } from '@/utils/pasteImages';
import {
  type ComposerImage,
  IMAGE_JPEG_QUALITY,
  MAX_IMAGE_BASE64_SIZE,
  MAX_IMAGE_DIMENSION,
  MAX_IMAGES_PER_MESSAGE,
} from './composerImage';

/** Decoding a larger file could end the page. */
const MAX_FILE_BYTES = 20 * 1024 * 1024;

const NOT_AN_IMAGE = 'Only image files are supported';
const FILE_TOO_LARGE = 'File too large: max image size is 20MB';
const IMAGE_TOO_LARGE = 'Image is too large (max 5MB after compression)';

/** Its message is a text for the user. */
export class ImageInputError extends Error {}

/** The first images for which the message still has room. */
export function clampIncomingImages<Image>(
  incoming: readonly Image[],
  currentCount: number,
  max = MAX_IMAGES_PER_MESSAGE,
): { allowed: Image[]; overflowCount: number } {
  const room = Math.max(0, max - Math.max(0, currentCount));
  return { allowed: incoming.slice(0, room), overflowCount: Math.max(0, incoming.length - room) };
}

export function isSupportedImageFile({ type }: Pick<File, 'type'>): boolean {
  return type.startsWith('image/');
}

/** Scales down what is too large. The thinnest image keeps a pixel. */
export function fitImage({ width, height }: PixelSize): PixelSize {
  const longer = Math.max(width, height);
  return longer > MAX_IMAGE_DIMENSION
    ? scaled({ width, height }, MAX_IMAGE_DIMENSION / longer)
    : { width, height };
}

/** For photos of a camera, which are tall or wide but never thin. */
export function fitImageWidth(size: PixelSize): PixelSize {
  return scaled(size, MAX_IMAGE_DIMENSION / size.width);
}

function scaled({ width, height }: PixelSize, scale: number): PixelSize {
  const side = (length: number) => Math.max(1, Math.round(length * scale));
  return { width: side(width), height: side(height) };
}

/** Fails with an `ImageInputError` when the file is too large to decode, or the image stays too large. */
export async function encodeComposerImage(
  source: ImageSource,
  name?: string,
  sizeFor = fitImage,
): Promise<ComposerImage> {
  if (typeof source !== 'string' && source.size > MAX_FILE_BYTES) throw new ImageInputError(FILE_TOO_LARGE);
  const { uri, data, mime } = await encodeImage(source, IMAGE_JPEG_QUALITY, sizeFor);
  if (!data || data.length > MAX_IMAGE_BASE64_SIZE) throw new ImageInputError(IMAGE_TOO_LARGE);
  const ownName = isSyntheticClipboardImageName(name) ? undefined : name?.trim();
  return { uri, media_type: mime, data, ...(ownName && { name: ownName }) };
}

/** Refuses files with an `ImageInputError`. */
export async function webImageFileToInputImage(file: File): Promise<ComposerImage> {
  if (!isSupportedImageFile(file)) throw new ImageInputError(NOT_AN_IMAGE);
  return encodeComposerImage(file, file.name);
}
