import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, listAtRest, openChat, openEmptyConversation, send } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

type Size = { width: number; height: number };
const WIDE = { width: 1280, height: 800 };
const NARROW = { width: 1100, height: 800 };

/** The row at the height at which one reads. */
const rowInView = (page: Page) =>
  chatList(page).evaluate((list) => {
    const line = list.getBoundingClientRect().top + 0.3 * list.clientHeight;
    const rows = [...list.querySelectorAll('[data-anchor-key]')];
    return rows.find((row) => row.getBoundingClientRect().bottom > line)?.getAttribute('data-anchor-key');
  });

/** The other layout mounts the conversation anew. */
async function switchLayout(page: Page, size: Size): Promise<void> {
  const before = await chatList(page).elementHandle();
  await page.setViewportSize(size);
  await expect.poll(() => before?.evaluate((list) => list.isConnected)).toBe(false);
  await chatList(page).waitFor();
}

test.each([
  ['a window that is resized', DESKTOP, [NARROW, WIDE, NARROW], switchLayout],
  [
    'a phone that is turned on its side',
    PHONE_BROWSER,
    [
      { width: 844, height: 390 },
      { width: 390, height: 844 },
    ],
    (page: Page, size: Size) => page.setViewportSize(size),
  ],
])('%s shows the same text', async (_what, device, sizes, change) => {
  const page = await openChat(app, 'long-conversation', device);
  await listAtRest(page);
  for (let turn = 0; turn < 8; turn++) {
    await chatList(page).evaluate((list) => list.scrollBy(0, -900));
    await listAtRest(page);
  }
  const before = await rowInView(page);
  for (const size of sizes) {
    await change(page, size);
    await expect.poll(() => rowInView(page)).toBe(before);
    await listAtRest(page);
    expect(await rowInView(page)).toBe(before);
  }
});

test('an edited message and a streaming answer outlive a layout switch, and the edit a look elsewhere', async () => {
  const { page } = await openEmptyConversation(app);
  await page.setViewportSize(WIDE);
  await send(page, 'essay 40000');
  const answer = () => shown(page, 'live-tail').innerText();
  await expect.poll(async () => (await answer()).length).toBeGreaterThan(1500);
  const start = (await answer()).slice(0, 1000);
  await shown(page, 'user-message').hover();
  await shown(page, 'user-message-edit').click();
  await page.keyboard.type(', but shorter');
  const editor = () => shown(page, 'message-editor').locator('textarea');

  await switchLayout(page, NARROW);
  await page.keyboard.type(', please');
  expect(await editor().inputValue()).toBe('essay 40000, but shorter, please');
  expect((await answer()).slice(0, 1000)).toBe(start);

  await switchLayout(page, WIDE);
  await clickInSidebar(page, 'welcome');
  await editor().waitFor({ state: 'detached' });
  await page.goBack();
  expect(await editor().inputValue()).toBe('essay 40000, but shorter, please');
});
