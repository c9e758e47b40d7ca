import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';

const SOON = { timeout: 10_000 };

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

const bubble = (page: Page, side: 'user' | 'agent', hasText: string) =>
  chatList(page).getByTestId(`${side}-bubble`).filter({ hasText });

const shownWidth = (within: Locator) =>
  within.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth);

test('a message is answered from its menu, by the keyboard', async () => {
  const page = await openHome(app);
  await send(page, 'paint a picture');
  await chatList(page).getByTestId('chat-image').waitFor();
  await bubble(page, 'user', 'paint a picture').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Reply' }).waitFor();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByTestId('reply-capsule').waitFor();

  await send(page, 'thank you');
  const quote = bubble(page, 'user', 'thank you').getByTestId('reply-quote');
  expect(await quote.innerText()).toBe('paint a picture');
});

test("the pictures in a machine's files come as thumbnails, and whole when asked for", async () => {
  const page = await openHome(app);
  await send(page, 'make an album');
  await bubble(page, 'agent', 'from morning to evening').waitFor();
  const thumbnail = page.getByTestId('tool-image-strip').getByTestId('chat-image').first();
  await expect.poll(() => shownWidth(thumbnail), SOON).toBe(360);

  await thumbnail.click();
  await page.getByRole('button', { name: 'View original' }).click();
  const preview = page.getByTestId('image-preview');
  await expect.poll(() => shownWidth(preview), SOON).toBe(480);
  await page.keyboard.press('Escape');
  await preview.waitFor({ state: 'detached' });
});

test('a long press selects the paragraph under the finger, and its menu copies that', async () => {
  const page = await openHome(app, { ...PHONE, permissions: ['clipboard-read', 'clipboard-write'] });
  await send(page, 'Paint a picture.\n\nMake it sunny.');
  // The list moves for as long as the agent answers.
  await chatList(page).getByTestId('chat-image').waitFor();
  await page.getByTestId('composer-stop').waitFor({ state: 'detached' });
  const paragraph = bubble(page, 'user', 'Paint a picture.').getByText('Make it sunny.');
  await paragraph.scrollIntoViewIfNeeded();

  const { x = 0, y = 0 } = (await paragraph.boundingBox()) ?? {};
  const screen = await page.context().newCDPSession(page);
  await screen.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + 8, y: y + 8 }],
  });
  const field = page.getByTestId('in-place-selection');
  const selected = () =>
    field.evaluate((area: HTMLTextAreaElement) => area.value.slice(area.selectionStart, area.selectionEnd));
  await expect.poll(selected, SOON).toBe('Make it sunny.');
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  await page.getByTestId('selection-menu-copy').tap();
  await field.waitFor({ state: 'detached' });
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText()), SOON).toBe('Make it sunny.');
});
