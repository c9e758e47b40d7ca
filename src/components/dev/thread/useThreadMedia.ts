/** Images for the simple composer. Their number is unlimited, and small ones are not converted. */
import { Modal } from '@/modal';
import { encodeImage } from '@/platform/imageEncoder';
import { mediaPicker, type PickedFile } from '@/platform/mediaPicker';
import {
  type ComposerImage,
  IMAGE_JPEG_QUALITY,
  MAX_IMAGE_BASE64_SIZE,
  MAX_IMAGE_DIMENSION,
} from '@/sync/attachments/composerImage';
import { extensionOf } from '@/sync/attachments/fileNames';
import {
  encodeComposerImage,
  fitImage,
  isSupportedImageFile,
  webImageFileToInputImage,
} from '@/sync/attachments/imageInput';
import { t } from '@/text';

/** Formats that models can read. All others are converted to JPEG. */
const KEPT_TYPES = new Map([
  ['png', 'image/png'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
]);

export function useThreadMedia(
  onAddImage: ((image: ComposerImage) => void) | undefined,
  notify: (notice: string) => void,
) {
  return {
    hasCamera: mediaPicker.takePhoto !== null,

    pickImages: async () => {
      for (const picked of await mediaPicker.pickImages().catch(() => [])) {
        const image = await threadImage(picked).catch(() => null);
        if (image) onAddImage?.(image);
      }
    },

    takePhoto: async () => {
      const photo = await mediaPicker.takePhoto?.().catch(() => null);
      if (photo === 'refused') {
        Modal.alert(t('i18nSession.cameraUnavailable'), t('i18nSession.cameraPermission'));
      } else if (photo) {
        const image = await encodeComposerImage(photo.source).catch(() => null);
        if (image) onAddImage?.(image);
      }
    },

    addFiles: async (files: readonly File[]) => {
      for (const file of files.filter(isSupportedImageFile)) {
        try {
          onAddImage?.(await webImageFileToInputImage(file));
        } catch (error) {
          notify(error instanceof Error ? error.message : t('i18nSession.imageReadFailed'));
        }
      }
      if (!files.every(isSupportedImageFile)) notify(t('i18nSession.imageTypes'));
    },
  };
}

/**
 * Resolves with the picked file, or with a JPEG if the file is too large or has another format. Resolves with
 * null if it is still too large.
 */
async function threadImage(picked: PickedFile): Promise<ComposerImage | null> {
  let isLarge = false;
  const sizeFor = (size: { width: number; height: number }) => {
    isLarge = Math.max(size.width, size.height) > MAX_IMAGE_DIMENSION;
    return fitImage(size);
  };
  const scaled = await encodeImage(picked.source, IMAGE_JPEG_QUALITY, sizeFor).catch(() => null);
  const ownType = KEPT_TYPES.get(
    extensionOf(typeof picked.source === 'string' ? picked.source : picked.name),
  );
  if ((isLarge || !ownType) && scaled?.data && scaled.data.length <= MAX_IMAGE_BASE64_SIZE) {
    const { uri, data, mime } = scaled;
    return { uri, data, media_type: mime };
  }
  const data = await picked.readBase64();
  if (!data || data.length > MAX_IMAGE_BASE64_SIZE) return null;
  const media_type = ownType ?? 'image/jpeg';
  const uri = typeof picked.source === 'string' ? picked.source : `data:${media_type};base64,${data}`;
  return { uri, media_type, data };
}
