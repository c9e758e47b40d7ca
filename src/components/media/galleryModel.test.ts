/*
 * These tests call pure functions with plain numbers and objects and draw nothing. The first ones
 * find the pressed image by its key, step through the gallery and choose what to preload. The
 * later ones fit a picture to a stage of 400 by 800, then tap, drag and release it.
 */
import { expect, it } from 'vitest';
import { userText } from '@/sync/transcript/items/displayMessages.fixture';
import {
  chatGalleryImageKey,
  chatGalleryImages,
  galleryLoadWindow,
  pickGalleryItems,
  stepGalleryIndex,
} from './galleryModel';
import { fittedSize, releasedView, tappedView, turnedPage } from './stageMotion';

const photo = { url: 'https://a.example/1.png' };

it('starts at the pressed image among those of the conversation, or else among those of its row', () => {
  const items = chatGalleryImages([userText('a'), { ...userText('b'), images: [photo, photo] }]);
  const strip = [{ key: chatGalleryImageKey('strip', 0), image: photo }];
  // The same photo stands twice in row b, so only the index in the key "b:1" tells the second from
  // the first.
  expect(pickGalleryItems(items, chatGalleryImageKey('b', 1), strip)).toEqual({ items, startIndex: 1 });
  expect(pickGalleryItems(items, chatGalleryImageKey('strip', 0), strip)).toEqual({
    items: strip,
    startIndex: 0,
  });
  // Without fallback items the default empty list is searched, which gives -1.
  expect(pickGalleryItems(items, 'gone').startIndex).toBe(-1);
});

it("ends at the first and the last image, and preloads in the reader's direction", () => {
  expect([stepGalleryIndex(0, 3, -1), stepGalleryIndex(2, 3, 1)]).toEqual([null, null]);
  expect(galleryLoadWindow(5, 9, -1)).toEqual([5, 4, 6]);
  // A single image has no neighbours: 1 and -1 are both filtered out.
  expect(galleryLoadWindow(0, 1, 1)).toEqual([0]);
});

const STAGE = { width: 400, height: 800 };

// The last column is the scale after a tap. The page grows by 400 / 80 = 5 to the stage's width,
// and the icon by 800 / 128 = 6.25 to its height.
it.each([
  ['a photo', { width: 4000, height: 3000 }, { width: 400, height: 300 }, 3],
  [
    'a long page, which comes as wide as the stage',
    { width: 600, height: 6000 },
    { width: 80, height: 800 },
    5,
  ],
  ['an icon', { width: 16, height: 16 }, { width: 128, height: 128 }, 6.25],
])('fits %s, and a second tap enlarges it', (_what, picture, fitted, scale) => {
  expect(fittedSize(picture, STAGE)).toEqual(fitted);
  const tapped = tappedView({ scale: 1, x: 0, y: 0 }, { x: 0, y: 0 }, fitted, STAGE);
  expect(tapped).toEqual({ scale, x: 0, y: 0 });
  expect(tappedView(tapped, { x: 9, y: 9 }, fitted, STAGE).scale).toBe(1);
});

it('a released picture glides to its edge, and one that was pinched too small returns to its size', () => {
  const fitted = { width: 400, height: 300 };
  const still = { x: 0, y: 0 };
  // At scale 2 the picture measures 800 by 600. It is 400 wider than the stage, so x may reach 200
  // on either side, while its height fits and y returns to 0.
  expect(releasedView({ scale: 2, x: 150, y: 90 }, { x: 1000, y: 0 }, fitted, STAGE)).toEqual({
    scale: 2,
    x: 200,
    y: 0,
  });
  expect(releasedView({ scale: 0.8, x: 30, y: 9 }, still, fitted, STAGE)).toEqual({ scale: 1, ...still });
});

// On a width of 400, a slow drag of 110 is too short and one of 130 is enough. A fast flick turns
// the page after only 20, but not when its speed points the other way. The last drag asks for a
// previous page, and there is none.
it.each([
  [-130, 0, 1],
  [-110, 0, 0],
  [-20, -900, 1],
  [-20, 900, 0],
  [300, 0, 0],
])('a drag by %i at the speed %i turns by %i where nothing comes before', (dx, speed, step) => {
  expect(turnedPage({ dx, speed, width: 400 }, { canPrev: false, canNext: true })).toBe(step);
});
