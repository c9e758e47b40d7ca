/** Prepares the picture that a theme shows behind conversations. It is stored within the theme, so it must be small. */

import { encodeImage, type PixelSize } from '@/platform/imageEncoder';
import { mediaPicker } from '@/platform/mediaPicker';
import { formatNumber } from '@/text/formatNumber';
import { PresentationFailure } from '@/text/presentationFailure';
import { MAX_CHAT_IMAGE_CHARS } from '@/theme/themeSpec';
import { ioResult, type ThemeIoResult } from './themeTransfer';

/** `uri` contains the whole picture, and `bytes` is its approximate size. */
export type PickedThemeImage = { uri: string; bytes: number };

const LONG_SIDE_MAX_PX = 1920;
const JPEG_QUALITY = 0.82;

export function pickThemeImage(): Promise<ThemeIoResult<{ image: PickedThemeImage }>> {
  return ioResult(async () => {
    const [picked] = await mediaPicker.pickImages(1);
    if (!picked) return null;
    const { data, mime } = await encodeImage(picked.source, JPEG_QUALITY, fitThemeImage);
    if (!data) throw new PresentationFailure('i18nFinal.themeImageEncode');
    const uri = `data:${mime};base64,${data}`;
    if (uri.length > MAX_CHAT_IMAGE_CHARS) throw new PresentationFailure('i18nFinal.themeImageLarge');
    return { image: { uri, bytes: storedImageBytes(uri) } };
  });
}

export function fitThemeImage({ width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, LONG_SIDE_MAX_PX / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

/** Four characters of Base64 encode three bytes. */
export function storedImageBytes(uri: string): number {
  return Math.floor(((uri.length - uri.indexOf(',') - 1) * 3) / 4);
}

export function formatImageSize(bytes: number): string {
  if (bytes < 1024) return `${bytes}B`;
  const kilobytes = bytes / 1024;
  return kilobytes < 1024 ? `${Math.round(kilobytes)}KB` : `${formatNumber(kilobytes / 1024, 1)}MB`;
}
