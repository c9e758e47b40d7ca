/*
 * Checks side, alignment and size of a placed card by changing one base request. In that request
 * the card has 448 pixels of room below its anchor and 288 above.
 */
import { expect, test } from 'vitest';
import { type PopoverRequest, resolvePopoverPosition } from './resolvePopoverPosition';

const place = (change: Partial<PopoverRequest>) =>
  resolvePopoverPosition({
    anchor: { x: 100, y: 300, width: 80, height: 40 },
    viewport: { left: 8, top: 8, right: 392, bottom: 792 },
    placement: 'bottom-start',
    width: 200,
    maxHeight: 320,
    offset: 4,
    contentHeight: 150,
    ...change,
  });

test('a card is placed below or above its anchor, and aligned with the requested edge', () => {
  expect(place({})).toEqual({ left: 100, width: 200, maxHeight: 320, side: 'bottom', edgeY: 344 });
  expect(place({ placement: 'top-start' })).toMatchObject({ side: 'top', edgeY: 296, maxHeight: 288 });
  // Aligned with the anchor's right edge at 180, a card 120 wide starts at 60.
  expect(place({ placement: 'bottom-end', width: 120 }).left).toBe(60);
});

test('a card stays inside its area', () => {
  // Here 180 − 200 = −20 lies outside the area, so the card is moved to its left edge at 8.
  expect(place({ placement: 'bottom-end' }).left).toBe(8);
  expect(place({ width: 350 }).left).toBe(42);
  expect(place({ width: 900 })).toMatchObject({ left: 8, width: 384 });
});

test('a card that does not fit moves to the side with more room, unless that is disabled', () => {
  // Below this anchor, 792 − 744 leaves 48 pixels, and above it 696 − 8 leaves 688. A card 150
  // high moves up, while one 40 high still fits below.
  const low = { anchor: { x: 100, y: 700, width: 80, height: 40 } };
  expect(place(low)).toMatchObject({ side: 'top', edgeY: 696, maxHeight: 320 });
  expect(place({ ...low, contentHeight: 40 }).side).toBe('bottom');
  expect(place({ ...low, flip: false })).toMatchObject({ side: 'bottom', maxHeight: 48 });
  // The other side has no more room.
  expect(place({ viewport: { left: 8, top: 290, right: 392, bottom: 400 } }).side).toBe('bottom');
});
