/**
 * Adds images and files to a composer: from the pickers, the camera, a paste or a drop. A dialog names those that can't
 * be added.
 */
import { useEffect, useId, useLayoutEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { useLatest } from '@/loading/useLatest';
import { Modal } from '@/modal';
import { showRefusedAccess } from '@/modal/refusedAccess';
import { hapticsError } from '@/platform/haptics';
import { mediaPicker, type PickedFile, pickedFile } from '@/platform/mediaPicker';
import { type ComposerImage, MAX_IMAGES_PER_MESSAGE } from '@/sync/attachments/composerImage';
import {
  clampIncomingImages,
  encodeComposerImage,
  fitImageWidth,
  ImageInputError,
  isSupportedImageFile,
  webImageFileToInputImage,
} from '@/sync/attachments/imageInput';
import { t } from '@/text';
import type { ContentProps } from './agentInputTypes';
import {
  type AttachmentPickResult,
  fileAttachments,
  imageAssetsToAttachments,
  pathAttachments,
  pickAttachments,
  type RejectedFile,
} from './attachmentPickers';

/** The conversation of each file. Another layout may mount the composer anew while one is read. */
const filesBeingRead = createStore<readonly string[]>(() => []);

export type ComposerMedia = ReturnType<typeof useComposerMedia>;

export function useComposerMedia(
  {
    pendingImages,
    supportsVision,
    onAddImage,
    onAddAttachment,
    attachmentsUseLocalPaths,
  }: Partial<ContentProps>,
  sessionId = '',
) {
  const canImage = !!supportsVision && !!onAddImage;
  const canAttach = !!onAddAttachment;

  // Several picks may run at once. Each increments the count itself, without waiting for the next render.
  const imageCount = useRef(0);
  useLayoutEffect(() => {
    imageCount.current = pendingImages?.length ?? 0;
  }, [pendingImages?.length]);
  const isFull = () => imageCount.current >= MAX_IMAGES_PER_MESSAGE;

  const ownKey = useId();
  const readingKey = sessionId || ownKey;
  const isReading = useStore(filesBeingRead, (keys) => keys.includes(readingKey));
  const whileReading = <Result>(file: Promise<Result>): Promise<Result> => {
    filesBeingRead.setState((keys) => [...keys, readingKey], true);
    return file.finally(() =>
      filesBeingRead.setState((keys) => {
        const at = keys.indexOf(readingKey);
        return keys.filter((_, index) => index !== at);
      }, true),
    );
  };

  async function addImages<Source>(
    sources: readonly Source[],
    nameOf: (source: Source) => string,
    convert: (source: Source) => Promise<ComposerImage>,
  ): Promise<void> {
    const { allowed, overflowCount } = clampIncomingImages(sources, imageCount.current);
    let hasOverflow = overflowCount > 0;
    const rejected: RejectedFile[] = [];
    for (const source of allowed) {
      const image = await whileReading(convert(source)).catch((error) => {
        const reason = error instanceof ImageInputError ? error.message : t('i18nOther.readFailed');
        rejected.push({ name: nameOf(source) || t('i18nWobba.image'), reason });
      });
      if (image && isFull()) {
        hasOverflow = true;
        break;
      }
      if (!image) continue;
      imageCount.current += 1;
      onAddImage?.(image);
    }
    if (hasOverflow) showTooManyImages();
    showRejectedFiles(t('i18nSession.imagesRejected'), rejected);
  }

  const addPicked = ({ attachments, rejected }: AttachmentPickResult, title: string) => {
    for (const attachment of attachments) onAddAttachment?.(attachment);
    showRejectedFiles(title, rejected);
  };

  const addImagesOrFiles = async (photos: readonly PickedFile[]) => {
    if (canImage) {
      await addImages(photos, nameOfPicked, ({ source, name }) => encodeComposerImage(source, name));
    } else {
      addPicked(await whileReading(imageAssetsToAttachments(photos)), t('i18nSession.imagesRejected'));
    }
  };

  const nameOwner = () => mediaPicker.lostPhotos?.willBelongTo(sessionId);
  const takesPhotos = canImage || canAttach;
  const addLost = useLatest(addImagesOrFiles);
  useEffect(() => {
    const lost = takesPhotos && mediaPicker.lostPhotos?.of(sessionId);
    if (lost)
      lost.then((photos) => (photos.length > 0 ? addLost.current(photos) : undefined)).catch(() => {});
  }, [takesPhotos, sessionId, addLost]);

  const pickImages = async () => {
    if (!canImage) return;
    if (isFull()) return showTooManyImages();
    nameOwner();
    const picked = await mediaPicker.pickImages(MAX_IMAGES_PER_MESSAGE - imageCount.current).catch(() => []);
    await addImagesOrFiles(picked);
  };

  return {
    canImage,
    canAttach,
    hasCamera: mediaPicker.takePhoto !== null,
    /** A message that is sent now would lack a file that is still being read. */
    isReading,

    pickImages,
    /** Adds images if the model accepts them, and files otherwise. */
    pickImagesOrFiles: async () => {
      if (canImage) return pickImages();
      if (!canAttach) return;
      nameOwner();
      const picked = await pickAttachments({ imagesOnly: true, whileReading });
      addPicked(picked, t('i18nSession.imagesRejected'));
    },

    takePhoto: async () => {
      if (!mediaPicker.takePhoto || !takesPhotos) return;
      if (canImage && isFull()) return showTooManyImages();
      nameOwner();
      const photo = await mediaPicker.takePhoto().catch(() => null);
      if (photo === 'refused') {
        showRefusedAccess(t('i18nSession.cameraUnavailable'), t('i18nSession.cameraPermission'));
      } else if (photo && canImage) {
        await addImages([photo], nameOfPicked, ({ source }) =>
          encodeComposerImage(source, '', fitImageWidth),
        );
      } else if (photo) {
        addPicked(await whileReading(imageAssetsToAttachments([photo])), t('i18nSession.imagesRejected'));
      }
    },

    pickFiles: async () => {
      if (!canAttach) return;
      const picked = await pickAttachments({ localPaths: attachmentsUseLocalPaths, whileReading });
      addPicked(picked, t('i18nSession.filesRejected'));
    },

    /** Adds dropped files by the paths that the desktop host reports. */
    addPaths: (paths: readonly string[]) =>
      addPicked({ attachments: pathAttachments(paths), rejected: [] }, t('i18nSession.filesRejected')),

    /** Adds pasted or dropped files. Images become files if the model doesn't accept images. */
    addFiles: async (files: readonly File[]) => {
      const images = files.filter((file) => canImage && isSupportedImageFile(file));
      const others = files.filter((file) => !images.includes(file));
      if (images.length > 0) await addImages(images, ({ name }) => name, webImageFileToInputImage);
      if (others.length === 0 || !canAttach) return;
      addPicked(await whileReading(fileAttachments(others.map(pickedFile))), t('i18nSession.filesRejected'));
    },
  };
}

const nameOfPicked = ({ name }: PickedFile) => name;

function showTooManyImages(): void {
  hapticsError();
  const most = t('i18nSession.images', { count: MAX_IMAGES_PER_MESSAGE });
  Modal.alert(t('i18nSession.imagesRejected'), `Max ${most}`);
}

function showRejectedFiles(title: string, rejected: readonly RejectedFile[]): void {
  if (rejected.length === 0) return;
  hapticsError();
  Modal.alert(title, rejected.map(({ name, reason }) => `${name}：${reason}`).join('\n'));
}
