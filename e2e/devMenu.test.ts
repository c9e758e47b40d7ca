/** The developer menu, and the developer screens about the app itself. */
import type { Locator } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, shown } from './support/page';

const PRESSES_FOR_DEVELOPERS = 10;

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

test('the settings lead to the menu once the version was pressed often enough', async () => {
  const page = await openHome(app, PHONE);
  await page.goto(`${app.platform.url}/settings`);
  const version = page.getByTestId('settings-version');
  await version.waitFor();
  expect(await page.getByTestId('settings-developer').count()).toBe(0);
  for (let press = 0; press < PRESSES_FOR_DEVELOPERS; press++) await version.click();
  await answerDialog(page, 'OK');
  await page.getByTestId('settings-developer').click();
  await page
    .getByTestId('screen-dev')
    .getByText(/^[0-9a-f]{16}$/)
    .waitFor();

  // The log shows the lines that the switch adds, newest last.
  await page.getByTestId('dev-verbose').click();
  await page.getByTestId('dev-logs').click();
  const lines = page.getByTestId('dev-logs-lines');
  // The app may write a line right after the log was cleared.
  const isCleared = async () => {
    await page.getByTestId('dev-logs-clear').click();
    await answerDialog(page, 'Clear');
    const empty = page.getByText('No logs yet').waitFor({ timeout: 2000 });
    return empty.then(() => page.getByTestId('dev-logs-copy').isDisabled()).catch(() => false);
  };
  await expect.poll(isCleared).toBe(true);
  await page.evaluate(() => fetch('/v1/version?token=hidden'));
  await lines.getByText(/GET \/v1\/version → \d+/).waitFor();
  for (let line = 0; line < 30; line++) await page.getByTestId('dev-logs-add').click();
  const bottomOf = async (part: Locator) => {
    const { y = 0, height = 0 } = (await part.boundingBox()) ?? {};
    return Math.round(y + height);
  };
  const newest = lines.getByText('Test log entry').last();
  await expect.poll(async () => (await bottomOf(newest)) <= (await bottomOf(lines))).toBe(true);

  await shown(page, 'nav-header-back').click();
  await page.getByText('Clear Cache').click();
  await answerDialog(page, 'Clear');
  await page.getByText('Cache has been cleared').waitFor();
  await answerDialog(page, 'OK');

  await page.getByTestId('dev-app-constants').click();
  const constants = page.getByTestId('screen-dev-app-constants');
  await constants.getByText('"slug": "norvo-standard"').waitFor();
  await constants.getByRole('button', { name: 'Full Constants Object', exact: true }).click();
  await constants.getByText('"executionEnvironment"').waitFor();
});

test('another server address is checked and stored, and the menu then shows it', async () => {
  const page = await app.open(undefined, '/desktop');
  await shown(page, 'open-settings').click();
  await page.getByTestId('settings-nav-about').click();
  for (let press = 0; press < PRESSES_FOR_DEVELOPERS; press++)
    await page.getByTestId('settings-version').click();
  await answerDialog(page, 'OK');
  await page.getByTestId('settings-developer').click();

  const enter = async (url: string) => {
    await page.getByTestId('dev-server').click();
    await page.getByRole('dialog').getByRole('textbox').fill(url);
    await answerDialog(page, 'Save');
  };
  await enter(`${app.platform.url}/path`);
  await page.getByText('Server URL must not contain a path').waitFor();
  await answerDialog(page, 'OK');
  await enter(`${app.platform.url}/`);
  await page.getByText('Server URL updated.').waitFor();
  await answerDialog(page, 'OK');
  await page.getByTestId('dev-server').getByText(app.platform.url, { exact: true }).waitFor();
});
