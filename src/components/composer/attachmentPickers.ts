/** Picks the files and photos of a message. Those that can't be attached are returned with the reason. */
import { invokeDesktopHost } from '@/platform/desktopHost';
import { encodeImage, type ImageSource, type PixelSize } from '@/platform/imageEncoder';
import { mediaPicker, type PickedFile } from '@/platform/mediaPicker';
import {
  attachmentFromFile,
  attachmentFromPath,
  type ComposerAttachment,
  MAX_ATTACHMENT_BYTES,
} from '@/sync/attachments/composerAttachments';
import { IMAGE_JPEG_QUALITY } from '@/sync/attachments/composerImage';
import { base64Size, mimeForName } from '@/sync/attachments/fileNames';
import { t } from '@/text';
import { randomUUID } from '@/utils/randomUUID';

export type RejectedFile = { name: string; reason: string };
export type AttachmentPickResult = { attachments: ComposerAttachment[]; rejected: RejectedFile[] };

/** Enough for the small preview on a high-resolution display. */
const THUMB_PX = 96;

/** Called once files have been chosen, while they are still being read. */
type WhileReading = (files: Promise<AttachmentPickResult>) => Promise<AttachmentPickResult>;

/** Picks files of this device. They are attached by path if the agent runs here too, and otherwise with their bytes. */
export async function pickAttachments({
  imagesOnly = false,
  localPaths = false,
  whileReading = (files) => files,
}: {
  imagesOnly?: boolean;
  localPaths?: boolean;
  whileReading?: WhileReading;
}): Promise<AttachmentPickResult> {
  if (imagesOnly) return pickImagesFromLibrary(whileReading);
  const paths = localPaths ? await pickPaths() : null;
  if (paths) return { attachments: pathAttachments(paths), rejected: [] };
  const files = await mediaPicker.pickFiles().catch(() => []);
  return whileReading(fileAttachments(files));
}

export async function pickImagesFromLibrary(
  whileReading: WhileReading = (photos) => photos,
): Promise<AttachmentPickResult> {
  const photos = await mediaPicker.pickImages().catch(() => []);
  return whileReading(imageAssetsToAttachments(photos));
}

/** Creates attachments for files on this computer. */
export function pathAttachments(paths: readonly string[]): ComposerAttachment[] {
  return paths.map((path) => attachmentFromPath({ id: randomUUID(), path }));
}

/** Resolves with null if there is no desktop host. */
async function pickPaths(): Promise<string[] | null> {
  try {
    // An empty list, so that a cancelled dialog isn't followed by the browser's own.
    return (await invokeDesktopHost<string[] | null>('pick_files', {})) ?? [];
  } catch {
    return null;
  }
}

export function fileAttachments(files: readonly PickedFile[]): Promise<AttachmentPickResult> {
  return collect(files, async ({ source, name, mime = mimeForName(name), size: reported, readBase64 }) => {
    refuseOversize(reported);
    const data = await readBase64();
    const size = base64Size(data);
    refuseOversize(size);
    const thumbUri = mime.startsWith('image/') ? await thumbOf(source) : undefined;
    return attachmentFromFile({ id: randomUUID(), name, mime, size, data, thumbUri });
  });
}

/** Keeps the full size but converts to JPEG, since few agents can read the image formats of phones. */
export function imageAssetsToAttachments(photos: readonly PickedFile[]): Promise<AttachmentPickResult> {
  return collect(photos, async ({ source, name: given }, index) => {
    const stem = given.replace(/\.[^./\\]*$/, '').trim();
    const { data, mime } = await encodeImage(source, IMAGE_JPEG_QUALITY, (size) => size);
    const extension = mime === 'image/png' ? 'png' : 'jpg';
    const name = `${stem || `photo-${Date.now()}${index > 0 ? `-${index}` : ''}`}.${extension}`;
    if (!data) throw new Error('The image has no content');
    const size = base64Size(data);
    refuseOversize(size);
    const thumbUri = await thumbOf(source);
    return attachmentFromFile({ id: randomUUID(), name, mime, size, data, thumbUri });
  });
}

class OversizeError extends Error {}

function refuseOversize(bytes: number): void {
  if (bytes > MAX_ATTACHMENT_BYTES) throw new OversizeError();
}

/** Converts one file after another, since each may need much memory. */
async function collect(
  files: readonly PickedFile[],
  convert: (file: PickedFile, index: number) => Promise<ComposerAttachment>,
): Promise<AttachmentPickResult> {
  const result: AttachmentPickResult = { attachments: [], rejected: [] };
  for (const [index, file] of files.entries()) {
    try {
      result.attachments.push(await convert(file, index));
    } catch (error) {
      const limit = Math.floor(MAX_ATTACHMENT_BYTES / 1024 / 1024);
      const reason =
        error instanceof OversizeError ? t('i18nOther.oversize', { limit }) : t('i18nOther.readFailed');
      result.rejected.push({ name: file.name || t('i18nWobba.image'), reason });
    }
  }
  return result;
}

/** A small preview, since it is sent with the message. Without it, the attachment shows an icon. */
async function thumbOf(source: ImageSource): Promise<string | undefined> {
  try {
    const { data, mime } = await encodeImage(source, IMAGE_JPEG_QUALITY, thumbSize);
    return data && `data:${mime};base64,${data}`;
  } catch {
    return undefined;
  }
}

function thumbSize({ width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, THUMB_PX / Math.min(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}
