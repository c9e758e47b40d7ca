/** The screen of another computer, in a practice room that replaces LiveKit's. */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { recordTraffic } from './support/recordTraffic';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

async function openScreen(window: BrowserContextOptions, button = 'practice-control') {
  const page = await openHome(app, window);
  await page.goto(`${app.platform.url}/dev/controls`);
  await page.getByTestId('practice-screens').click();
  await page.getByTestId(button).click();
  await page.getByTestId('remote-status').filter({ hasText: 'Live' }).waitFor();
  // Touches have no effect before the size of the picture is known.
  await expect
    .poll(() => page.locator('video').evaluate((video) => (video as HTMLVideoElement).videoWidth))
    .toBeGreaterThan(0);
  const box = await page.getByTestId('remote-viewer').boundingBox();
  if (!box) throw new Error('The picture is not on the screen');
  return { page, center: { x: box.x + box.width / 2, y: box.y + box.height / 2 } };
}

/** The frames that the computer has received since the last call. */
async function receivedFrames(page: Page): Promise<{ type: string }[]> {
  const text = (await page.getByTestId('practice-heard').textContent()) ?? '';
  return text ? text.split('\n').map((line) => JSON.parse(line)) : [];
}
const PHONE_WIDTH = 390;
const types = async (page: Page) => (await receivedFrames(page)).map(({ type }) => type);

test('a machine leads to its screen, which says that there is no room to join', async () => {
  const page = await openHome(app, DESKTOP);
  const { wire } = recordTraffic(page);
  await page.goto(`${app.platform.url}/remote-control?machine=${app.platform.machine.id}`);
  // Any website can lead here, so a link alone starts nothing.
  await page.getByTestId('remote-question').waitFor();
  expect(wire.filter((message) => message.includes('remote-control-start'))).toEqual([]);
  await page.getByTestId('remote-start').click();
  await page.getByText('This local platform has no LiveKit server').waitFor();
  await page.getByTestId('remote-end').click();
  await page.getByTestId('remote-screen').waitFor({ state: 'detached' });
  await page.goto(`${app.platform.url}/machine/${app.platform.machine.id}`);
  await page.getByTestId('machine-remote-control').click();
  await page.getByText('This local platform has no LiveKit server').waitFor();
  expect(wire.filter((message) => message.includes('remote-control-start'))).not.toEqual([]);
});

test('mouse and keyboard control the computer', async () => {
  const { page, center } = await openScreen(DESKTOP);
  // Only for touches does a long press mean a right click.
  await page.mouse.click(center.x, center.y, { delay: 600 });
  await page.keyboard.type('a@');
  await page.keyboard.press('Control+Shift+T');
  await page.keyboard.press('ArrowUp');
  await page.mouse.click(center.x, center.y, { button: 'right' });
  await page.mouse.wheel(0, 100);
  await expect
    .poll(() => receivedFrames(page))
    .toMatchObject([
      { type: 'click', xNorm: 0.5 },
      { type: 'text', text: 'a' },
      { type: 'text', text: '@' },
      { type: 'key', keys: ['ctrl', 'shift', 't'] },
      { type: 'key', keys: ['up'] },
      { type: 'right_click', xNorm: 0.5 },
      { type: 'scroll', dy: 4 },
    ]);

  // The field drops long texts, but not while an input method composes a word.
  const typed = 'x'.repeat(255);
  await page.keyboard.insertText(typed);
  const inputMethod = await page.context().newCDPSession(page);
  for (const text of ['n', 'ni', 'niha']) {
    const end = text.length;
    await inputMethod.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
  }
  await page.keyboard.insertText('你好');

  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  // After a press on the toolbar, keys still go to the computer.
  await page.getByRole('button', { name: 'Esc', exact: true }).click();
  await page.keyboard.press('Control+c');
  await page.getByText('Copied the remote clipboard to this device').waitFor();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
    `Type here, or paste something.a@${typed}你好`,
  );
});

test('fingers point, drag and zoom', async () => {
  const { page, center } = await openScreen(PHONE);
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...offsets: number[]) =>
    screen.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: offsets.map((offset, id) => ({ id, x: center.x + offset, y: center.y })),
    });

  await touch('touchStart', 0);
  await touch('touchMove', 40);
  await touch('touchEnd');
  await expect.poll(() => types(page)).toEqual(['mouse_down', 'move', 'move', 'mouse_up']);

  // As on a laptop, the pointer stays in place.
  await page.getByTestId('remote-mode').click();
  await page.touchscreen.tap(center.x - 100, center.y);
  await expect
    .poll(async () => (await receivedFrames(page)).at(-1))
    .toMatchObject({ type: 'click', xNorm: 0.6026 });
  await page.getByTestId('remote-mode').click();

  const before = (await receivedFrames(page)).length;
  await touch('touchStart', -20);
  await touch('touchStart', -20, 20);
  await touch('touchMove', -30, 30);
  await touch('touchMove', -60, 60);
  const width = () => page.locator('video').evaluate((video) => video.getBoundingClientRect().width);
  await expect.poll(width).toBe(3 * PHONE_WIDTH);
  // The next touch moves the pointer on from there.
  await touch('touchEnd', -60);
  await touch('touchStart', 0, 60);
  await touch('touchMove', -30, 60);
  await expect.poll(width).toBe(4.5 * PHONE_WIDTH);
  await touch('touchEnd');
  await page.getByTestId('remote-reset-zoom').click();
  await page.getByTestId('remote-reset-zoom').waitFor({ state: 'detached' });
  expect(await receivedFrames(page)).toHaveLength(before);
});

test('a user who may only watch changes nothing', async () => {
  const { page, center } = await openScreen(DESKTOP, 'practice-view');
  await page.getByTestId('remote-status').filter({ hasText: 'View only' }).waitFor();
  await page.mouse.click(center.x, center.y);
  await page.mouse.wheel(0, 100);
  await page.getByRole('button', { name: 'Esc', exact: true }).click();
  await expect.poll(() => types(page)).toEqual(['key']);
});
