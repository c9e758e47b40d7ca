/**
 * Tests that need the finished build: the size of the first load, and two places that depend on the internals of a
 * library.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, PHONE_BROWSER, signIn, startTestApp, type TestApp } from './support/app';
import { FIRST_ROW, HOME_MAX_GZIP_KB, SIGNED_OUT_MAX_GZIP_KB, scriptsBefore } from './support/firstLoad';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('the scripts before the signed-out screen stay within their budget', async () => {
  const { files, gzipKb } = await scriptsBefore(await app.open(), '[data-testid=browser-oauth-entry]');
  expect(files).toContainEqual(expect.stringContaining('entry-'));
  expect(gzipKb, `kB of gzip in ${files.join(', ')}`).toBeLessThanOrEqual(SIGNED_OUT_MAX_GZIP_KB);
});

test("the scripts before the home's first message stay within their budget", async () => {
  const page = await app.open(DESKTOP);
  await signIn(page, app.platform.account);
  await page.locator(FIRST_ROW).first().waitFor();
  const { files, gzipKb } = await scriptsBefore(page, FIRST_ROW);
  expect(gzipKb, `kB of gzip in ${files.join(', ')}`).toBeLessThanOrEqual(HOME_MAX_GZIP_KB);
});

test("a phone's browser fetches the Latin letters of a font, and the whole file only for other letters", async () => {
  const page = await app.open(PHONE_BROWSER, '/', { edition: 'vessu' });
  const fontFormats = () =>
    page.evaluate(async () => {
      await document.fonts.ready;
      const fetched = performance.getEntriesByType('resource');
      return [...new Set(fetched.flatMap(({ name }) => name.match(/(ttf|woff2)$/)?.[0] ?? []))];
    });
  const field = page.getByTestId('login-email-input');
  await field.fill('Zoë 中文 🌱');
  await expect.poll(fontFormats).toEqual(['woff2']);
  await field.fill('Зоя');
  await expect.poll(fontFormats).toEqual(['woff2', 'ttf']);
});

test('styles are inserted as single rules, and the style tag stays empty', async () => {
  const page = await app.open(DESKTOP);
  await page.getByTestId('browser-oauth-entry').waitFor();
  const tag = await page.locator('#unistyles-web').evaluate(({ textContent, sheet }: HTMLStyleElement) => ({
    textContent,
    hasRules: Boolean(sheet?.cssRules.length),
  }));
  expect(tag).toEqual({ textContent: '', hasRules: true });
});

test('after a change of language, the texts on screen equal those of a new start in that language', async () => {
  const { url, account } = app.platform;
  const page = await app.open(PHONE);
  await signIn(page, account);
  await page.getByTestId('open-drawer').click();
  await page.getByTestId('account-bar').click();
  const screen = page.getByTestId('screen-settings-account');
  await screen.getByText(account.email).first().waitFor();

  // Another device changes the setting, so that this page renders for no other reason.
  const login = await page.request.post(`${url}/v1/auth/login`, { data: account });
  const headers = { Authorization: `Bearer ${(await login.json()).accessToken}` };
  const current = await (await page.request.get(`${url}/v1/account/settings`, { headers })).json();
  await page.request.post(`${url}/v1/account/settings`, {
    headers,
    data: {
      settings: JSON.stringify({ preferredLanguage: 'zh-Hans' }),
      expectedVersion: current.settingsVersion,
    },
  });
  await screen
    .getByText(/\p{Script=Han}/u)
    .first()
    .waitFor();
  const texts = () => page.locator('body').ariaSnapshot();
  const afterChange = await texts();

  await page.reload();
  await expect.poll(texts).toBe(afterChange);
});
