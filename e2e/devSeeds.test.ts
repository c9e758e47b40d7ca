/** The developer screens that show the conversation's lists with fixed data. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE_BROWSER, signIn, startTestApp, type TestApp } from './support/app';
import { chatList, driftOnOlderPage, listAtRest, openHome, send } from './support/chatList';
import { shown } from './support/page';
import { recordTraffic } from './support/recordTraffic';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const say = async (page: Page, text: string) => {
  await page.getByTestId('thread-composer').fill(text);
  await page.getByTestId('thread-composer').press('Enter');
};

test('the demo answers without an account, and leads back to the sign-in', async () => {
  const page = await app.open(DESKTOP, '/demo');
  await say(page, 'hello');
  await chatList(page).getByTestId('agent-bubble').waitFor();
  await say(page, 'and the files?');
  await chatList(page).getByText('List the files of the project').first().waitFor();
  await page.getByTestId('chat-header-back').click();
  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
});

test("a delayed older page doesn't move the reader, and leaving the screen restores the real machine", async () => {
  const page = await openHome(app);
  await page.addInitScript('globalThis.__name = (named) => named');
  const { wire } = recordTraffic(page);
  await page.goto(`${app.platform.url}/dev/load-older-anchor?hold=1`);
  await chatList(page).getByText('MSG-0200', { exact: false }).waitFor();
  await listAtRest(page);
  const drift = driftOnOlderPage(page, 0, 20);
  await page.getByTestId('load-older-anchor-release').waitFor();
  await page.getByTestId('load-older-anchor-stream').click();
  await page.getByText('MSG-9003').waitFor({ state: 'attached' });
  await page.getByTestId('load-older-anchor-release').click();
  expect(await drift).toBeLessThanOrEqual(1);
  expect(await page.getByTestId('load-older-anchor-loads').innerText()).toBe('loads=1');

  await shown(page, 'nav-header-back').click();
  await send(page, 'echo back on the real machine');
  await chatList(page).getByTestId('agent-bubble').last().waitFor();
  await chatList(page).getByText('echo back on the real machine', { exact: true }).waitFor();
  expect(wire.filter((frame) => frame.includes('dev-load-older-anchor-machine:set-session-live'))).toEqual(
    [],
  );
});

test('the list follows a streaming text in every frame', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/dev/stick-stream?ms=5&chunks=1000`);
  await page.waitForFunction(() => globalThis.__stickStream?.done);
  const metrics = await page.evaluate(() => globalThis.__stickStream);
  expect(metrics).toMatchObject({ chunks: 1000, gapsOver4px: 0 });
  expect(await page.getByTestId('stick-stream-dev').evaluate((text) => text.scrollTop)).toBeGreaterThan(0);
});

test('a table in a message grows with the window', async () => {
  const page = await openHome(app, PHONE_BROWSER);
  await page.goto(`${app.platform.url}/dev/messages-demo`);
  const header = page.getByTestId('markdown-table-cell').getByText('Value', { exact: true });
  const width = async () => (await header.locator('..').boundingBox())?.width ?? 0;
  await expect.poll(width).toBeGreaterThan(0);
  const narrow = await width();
  await page.setViewportSize({ width: 1280, height: 800 });
  await expect.poll(width).toBeGreaterThan(narrow + 40);
});
