/** One side of the image in pixels; the other follows. */
export type ImageResize = { width: number } | { height: number };

/** Gives the address of a smaller JPEG. The browser decodes the image aside. */
export async function shrinkImage(uri: string, to: ImageResize, quality: number): Promise<string> {
  const whole = await (await fetch(uri)).blob();
  const image = await createImageBitmap(
    whole,
    'width' in to
      ? { resizeWidth: to.width, resizeQuality: 'high' }
      : { resizeHeight: to.height, resizeQuality: 'high' },
  );
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No canvas to draw on');
  // A browser that does not resize gives the whole image.
  const scale = 'width' in to ? to.width / image.width : to.height / image.height;
  canvas.width = Math.round(image.width * scale);
  canvas.height = Math.round(image.height * scale);
  // JPEG has no transparency, and black would swallow dark lines.
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  // Small enough for a data URI, which nobody has to release.
  return canvas.toDataURL('image/jpeg', quality);
}
