/**
 * Converts images of any kind to JPEG, in a size that the caller chooses. Android keeps those with transparent parts as PNG,
 * since it can't paint anything behind them. Rejects when an image can't be decoded.
 */

/** An address; in browsers also a file. */
export type ImageSource = string | Blob;
export type PixelSize = { width: number; height: number };
/** One side of the image in pixels; the other follows. */
export type ImageResize = { width: number } | { height: number };
/** `data` is the image in Base64. */
export type EncodedImage = { uri: string; data: string; mime: 'image/jpeg' | 'image/png' };

export async function encodeImage(
  source: ImageSource,
  quality: number,
  sizeFor: (size: PixelSize) => PixelSize,
): Promise<EncodedImage> {
  const uri = typeof source === 'string' ? source : URL.createObjectURL(source);
  try {
    // Unlike an image bitmap, the element reads SVG too.
    const image = new Image();
    image.src = uri;
    await image.decode();
    const jpeg = drawJpeg(
      image,
      sizeFor({ width: image.naturalWidth, height: image.naturalHeight }),
      quality,
    );
    return { uri: jpeg, data: jpeg.slice(jpeg.indexOf(',') + 1), mime: 'image/jpeg' };
  } finally {
    if (typeof source !== 'string') URL.revokeObjectURL(uri);
  }
}

/** Resolves to the address of a smaller image. The browser decodes the image outside the main thread. */
export async function shrinkImage(uri: string, to: ImageResize, quality: number): Promise<string> {
  const whole = await (await fetch(uri)).blob();
  const image = await createImageBitmap(
    whole,
    'width' in to
      ? { resizeWidth: to.width, resizeQuality: 'high' }
      : { resizeHeight: to.height, resizeQuality: 'high' },
  );
  // A browser that does not resize gives the whole image.
  const scale = 'width' in to ? to.width / image.width : to.height / image.height;
  const size = { width: Math.round(image.width * scale), height: Math.round(image.height * scale) };
  const jpeg = drawJpeg(image, size, quality);
  image.close();
  return jpeg;
}

/** As a data URI, which nobody has to release. */
function drawJpeg(
  image: HTMLImageElement | ImageBitmap,
  { width, height }: PixelSize,
  quality: number,
): string {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No canvas to draw on');
  canvas.width = width;
  canvas.height = height;
  // JPEG has no transparency, and black would swallow dark lines.
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, width, height);
  return canvas.toDataURL('image/jpeg', quality);
}
