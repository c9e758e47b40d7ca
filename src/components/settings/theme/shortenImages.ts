/**
 * Keeps the pictures of a theme's text aside, and a short mark in their place: a text field freezes for seconds on
 * millions of letters without a blank.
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
