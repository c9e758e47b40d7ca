/**
 * Replaces the pictures in a theme's text by short marks, and restores them later. A text field freezes for
 * seconds on millions of characters without a space.
 */
const LONG_IMAGE = /data:image\/[^"\s]{1000,}/g;
const MARK = /data:image\/…(\d+)/g;

export function createImageShortener() {
  const kept: string[] = [];
  return {
    shorten: (text: string) => text.replace(LONG_IMAGE, (image) => `data:image/…${kept.push(image)}`),
    restore: (text: string) => text.replace(MARK, (mark, number) => kept[Number(number) - 1] ?? mark),
  };
}
