/** Files and photos that a message takes along. What can't be taken is reported with its reason. */
import { invokeDesktopHost } from '@/platform/desktopHost';
import { encodeJpeg, type ImageSource, type PixelSize } from '@/platform/imageEncoder';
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

/** Enough for the small preview on a dense display. */
const THUMB_PX = 96;

/** Is told of the files once they are chosen, while they are still being read. */
type WhileReading = (files: Promise<AttachmentPickResult>) => Promise<AttachmentPickResult>;

/** Files of this device: by their path when the agent runs here too, else with their bytes. */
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

/** Attachments for files that lie on this computer. */
export function pathAttachments(paths: readonly string[]): ComposerAttachment[] {
  return paths.map((path) => attachmentFromPath({ id: randomUUID(), path }));
}

/** Null without a desktop host. */
async function pickPaths(): Promise<string[] | null> {
  try {
    // A closed dialog must not open the browser's own.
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

/** In full size, but as JPEG: few agents read the formats of phones. */
export function imageAssetsToAttachments(photos: readonly PickedFile[]): Promise<AttachmentPickResult> {
  return collect(photos, async ({ source, name: given }, index) => {
    const stem = given.replace(/\.[^./\\]*$/, '').trim();
    const name = `${stem || `photo-${Date.now()}${index > 0 ? `-${index}` : ''}`}.jpg`;
    const { data } = await encodeJpeg(source, IMAGE_JPEG_QUALITY, (size) => size);
    if (!data) throw new Error('The image has no content');
    const size = base64Size(data);
    refuseOversize(size);
    const thumbUri = await thumbOf(source);
    return attachmentFromFile({ id: randomUUID(), name, mime: 'image/jpeg', size, data, thumbUri });
  });
}

class OversizeError extends Error {}

function refuseOversize(bytes: number): void {
  if (bytes > MAX_ATTACHMENT_BYTES) throw new OversizeError();
}

/** One after the other, since each may take much memory. */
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

/** A small one: the preview goes to the machine with the message. Without it, the attachment shows an icon. */
async function thumbOf(source: ImageSource): Promise<string | undefined> {
  try {
    const { data } = await encodeJpeg(source, IMAGE_JPEG_QUALITY, thumbSize);
    return data && `data:image/jpeg;base64,${data}`;
  } catch {
    return undefined;
  }
}

function thumbSize({ width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, THUMB_PX / Math.min(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}
