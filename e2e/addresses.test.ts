import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('an inner page opened by its address, and reloaded there, has the home below it', async () => {
  const page = await app.open(undefined, '/dev/controls');
  await page.getByTestId('controls-page').waitFor();
  await page.reload();
  await page.getByTestId('controls-page').waitFor();
  // The page shows such a button among its controls too.
  await page.getByTestId('nav-header-back').first().click();
  await page.getByTestId('login-page').waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});

test('an address that no screen has leads to the home', async () => {
  const page = await app.open(undefined, '/nowhere/at/all');
  await page.getByTestId('login-page').waitFor();
  await page.locator('#startup').waitFor({ state: 'detached' });
  expect(page.url()).toBe(`${app.platform.url}/`);
});
