import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, signIn, startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('an inner page opened by its address, and reloaded there, has the home below it', async () => {
  const page = await app.open(undefined, '/dev/controls');
  await page.getByTestId('controls-page').waitFor();
  await page.reload();
  await page.getByTestId('controls-page').waitFor();
  // The page shows such a button among its controls too.
  await page.getByTestId('nav-header-back').first().click();
  await page.getByTestId('browser-oauth-entry').waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});

test("a language's texts are fetched when it is chosen, and what they lack shows in English", async () => {
  const page = await app.open();
  const fetched = () =>
    page.evaluate(() =>
      performance.getEntriesByType('resource').flatMap(({ name }) => name.match(/zhHan./) ?? []),
    );
  await page.getByTestId('browser-oauth-entry').waitFor();
  expect(await fetched()).toEqual([]);
  await page.getByTestId('header-language-switch').click();
  await page.getByText('暂以英文显示').waitFor();
  expect(await fetched()).toEqual(['zhHans']);
  await page.getByText('Forgot password?').waitFor();
});

test('an address that no screen has leads to the home', async () => {
  const page = await app.open(undefined, '/nowhere/at/all');
  await page.getByTestId('browser-oauth-entry').waitFor();
  await page.locator('#startup').waitFor({ state: 'detached' });
  expect(page.url()).toBe(`${app.platform.url}/`);
});

test.each([
  ['phone', PHONE, '/?session=long-conversation'],
  ['desktop', DESKTOP, '/session/long-conversation'],
])('on a %s the address of a conversation shows it, or says that it is gone', async (_, window, shownAt) => {
  const page = await app.open(window);
  await signIn(page, app.platform.account);
  await page.getByTestId('conversation-welcome').waitFor();

  await page.goto(`${app.platform.url}/session/long-conversation`);
  await page.getByTestId('conversation-long-conversation').getByTestId('chat-list').waitFor();
  await page.waitForURL(app.platform.url + shownAt);

  await page.goto(`${app.platform.url}/wobba/default/thread/never-was`);
  await page.getByText('This session has been permanently removed').waitFor();
});
