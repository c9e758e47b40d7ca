/** The full-screen gallery of a conversation's pictures, used with mouse, keyboard and touch. */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

type Point = { x: number; y: number };

/** Opens the album's picture with this index. */
async function openAlbum(place: number, window = DESKTOP): Promise<Page> {
  const page = await openHome(app, window);
  await send(page, 'make an album');
  await page.getByText('from morning to evening').waitFor();
  const pictures = page.getByTestId('tool-image-strip').getByTestId('chat-image');
  // The visible pictures and the next ones load in any order.
  await pictures.nth(window === PHONE ? 3 : 6).waitFor();
  await pictures.nth(place).click();
  await shown(page);
  return page;
}

const position = (page: Page) => page.getByTestId('gallery-position').innerText();

/** The bounding box of the picture once it has loaded. */
async function shown(page: Page) {
  const image = page.getByTestId('image-preview-image').locator('img');
  await expect
    .poll(() => image.evaluate((element: HTMLImageElement) => element.naturalWidth))
    .toBeGreaterThan(0);
  const { x = 0, y = 0, width = 0, height = 0 } = (await image.boundingBox()) ?? {};
  return { x, y, width: Math.round(width), height: Math.round(height) };
}

test('a mouse and its keyboard page, zoom, move and close', async () => {
  const page = await openAlbum(1);
  expect(await position(page)).toBe('2 / 12');
  await page.keyboard.press('ArrowRight');
  expect(await position(page)).toBe('3 / 12');
  await page.getByRole('button', { name: 'Previous image' }).click();
  await page.keyboard.press('ArrowLeft');
  expect(await position(page)).toBe('1 / 12');
  expect(await page.getByRole('button', { name: 'Previous image' }).isDisabled()).toBe(true);
  await page.keyboard.press('ArrowLeft');
  expect(await position(page)).toBe('1 / 12');

  const fitted = await shown(page);
  await page.mouse.dblclick(640, 400);
  const zoomed = await shown(page);
  expect(zoomed.width).toBe(3 * fitted.width);
  await page.mouse.down();
  await page.mouse.move(700, 430, { steps: 5 });
  expect(await shown(page)).toMatchObject({ x: zoomed.x + 60, y: zoomed.y + 30 });
  await page.mouse.up();
  await page.mouse.wheel(0, 3000);
  expect(await shown(page)).toEqual(fitted);

  await page.setViewportSize({ width: 700, height: 500 });
  await expect.poll(async () => (await shown(page)).height).toBe(425);
  await page.keyboard.press('Escape');
  await page.getByTestId('image-preview').waitFor({ state: 'detached' });
});

test('fingers swipe from picture to picture, pinch one larger, and close it with a tap', async () => {
  const page = await openAlbum(0, PHONE);
  const screen = await page.context().newCDPSession(page);
  /** Moves each finger from its first point to its second. */
  const move = async (...fingers: [from: Point, to: Point][]) => {
    const at = (part: number) =>
      fingers.map(([from, to], id) => ({
        id,
        x: from.x + (to.x - from.x) * part,
        y: from.y + (to.y - from.y) * part,
      }));
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) =>
      screen.send('Input.dispatchTouchEvent', { type, touchPoints });
    await touch('touchStart', at(0));
    for (const part of [0.25, 0.5, 0.75, 1]) await touch('touchMove', at(part));
    await touch('touchEnd', []);
  };

  await move([
    { x: 300, y: 400 },
    { x: 60, y: 420 },
  ]);
  await expect.poll(() => position(page)).toBe('2 / 12');
  const fitted = await shown(page);
  await move(
    [
      { x: 180, y: 422 },
      { x: 130, y: 422 },
    ],
    [
      { x: 210, y: 422 },
      { x: 260, y: 422 },
    ],
  );
  await expect.poll(async () => (await shown(page)).width).toBeGreaterThan(3 * fitted.width);
  // Dragging moves a zoomed picture, but not the page.
  await move([
    { x: 300, y: 400 },
    { x: 60, y: 400 },
  ]);
  expect(await position(page)).toBe('2 / 12');

  await page.touchscreen.tap(200, 420);
  await page.touchscreen.tap(200, 420);
  await expect.poll(() => shown(page)).toEqual(fitted);
  await page.touchscreen.tap(200, 420);
  await page.getByTestId('image-preview').waitFor({ state: 'detached' });
});

test("saving a picture downloads the machine's original file", async () => {
  const page = await openAlbum(0);
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Save Image' }).click(),
  ]);
  expect(download.suggestedFilename()).toMatch(/^image-\d+\.png$/);
  const saved = await readFile(await download.path());
  expect([saved.readUInt32BE(16), saved.readUInt32BE(20)]).toEqual([480, 480]);
  await page.getByText('Saved to device').waitFor();
});
