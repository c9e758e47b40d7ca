import { describe, expect, it } from 'vitest';
import { blockIndexAt, initialRangeFor, selectionAnchorInMarkdown } from './selectionAnchors';
import { menuSize, placeSelectionMenu, touchClosesMenu } from './selectionMenuLayout';

describe('blocks and offsets', () => {
  // The plain text has the paragraph at 0 to 40 and the code at 42 to 53.
  const markdown = `${'word '.repeat(7)}words\n\n\`\`\`\none\ntwo\nsix\n\`\`\``;
  const layouts = new Map([
    [0, { y: 0, height: 104 }],
    [1, { y: 120, height: 60 }],
  ]);
  const box = { x: 20, y: 200, width: 280, height: 180 };
  const bubble = { x: 8, y: 190, width: 304, height: 200 };

  it('finds the nearest block, and takes the whole text for none', () => {
    expect([-5, 112, 113, 900].map((y) => blockIndexAt(layouts, y))).toEqual([0, 0, 1, 1]);
    expect(initialRangeFor(markdown, 1)).toMatchObject({ start: 42, end: 53 });
    expect(initialRangeFor(markdown, blockIndexAt(new Map(), 5))).toEqual({ start: 0, end: 53 });
  });

  it.each([
    ['a word in the third line of a paragraph', 21, 24, 252, 26],
    ['a whole block', 0, 40, 200, 104],
    ['a line of code', 46, 49, 340, 20],
    ['ends that are swapped and out of range', 99, 10, 226, 154],
  ])('finds the band of %s', (_what, start, end, y, height) => {
    const band = selectionAnchorInMarkdown(box, markdown, layouts, { start, end }, bubble);
    expect(band).toEqual({ x: 8, width: 304, y, height });
  });

  it('falls back to the bubble while nothing is measured', () => {
    expect(selectionAnchorInMarkdown(box, markdown, new Map(), { start: 0, end: 4 }, bubble)).toBe(bubble);
  });
});

describe('the menu', () => {
  const room = {
    window: { width: 390, height: 800 },
    insets: { top: 40, bottom: 30 },
    gap: 8,
    margin: 8,
    handleClearance: 24,
  };

  it.each([
    ['above', { y: 400, height: 30 }, 2, { left: 32, top: 300, above: true }],
    ['below', { y: 100, height: 30 }, 7, { left: 8, top: 162, above: false }],
    ['at the top', { y: 100, height: 600 }, 0, { left: 64, top: 48, above: true }],
  ])('stands %s', (_where, band, count, place) => {
    expect(
      placeSelectionMenu({ ...room, anchor: { x: 0, width: 200, ...band }, menu: menuSize(count) }),
    ).toEqual(place);
  });

  it.each([
    [{ x: 76, y: 420 }, false, false],
    [{ x: 75, y: 420 }, false, true],
    [{ x: 236, y: 310 }, false, false],
    [{ x: 236, y: 310 }, true, true],
  ])('touched at %j, dragging %s, closes: %s', (point, dragging, closes) => {
    const anchor = { x: 100, y: 400, width: 200, height: 30 };
    const card = { x: 100, y: 300, ...menuSize(2) };
    expect(touchClosesMenu(point, { anchor, bubbleAnchor: anchor, dragging }, card)).toBe(closes);
  });
});
