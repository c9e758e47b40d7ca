/** The features that each edition of the app shows and hides. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { chatList } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const OPEN = [
  'login-primary-button',
  'wobba-voice-button',
  'settings-quota-balance',
  'ability-tab-agents',
  'settings-account-analytics',
  'model-own-endpoint-vision',
];

test.each([
  ['standard', 'NorvoHost', OPEN],
  ['global', 'NorvoHost', OPEN],
  ['orlet', 'Norvo Orlet', OPEN],
  ['tulv', 'Tulv', ['login-email-input', 'ability-tab-agents', 'settings-row-hosted-machines']],
  ['vessu', 'Norvo Vessu', ['login-email-input']],
])('the %s edition shows what it offers, and nothing else', async (edition, name, offers) => {
  const page = await app.open(PHONE, '/', { edition });
  /** Waits for these features, since some appear later than their neighbours. */
  const expectOffered = (...ids: string[]) =>
    expect.poll(() => shownOf(page, ids)).toEqual(ids.filter((id) => offers.includes(id)));

  await page.getByText(name, { exact: true }).waitFor();
  await expectOffered('login-primary-button', 'login-email-input');

  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
  await expectOffered('wobba-voice-button');

  await page.getByTestId('open-drawer').click();
  await page.getByTestId('open-settings').click();
  await page.getByTestId('settings-row-usage').waitFor();
  await expectOffered('settings-quota-balance', 'settings-row-hosted-machines');

  await page.goto(`${app.platform.url}/skills`);
  await page.getByTestId('ability-tab-skills').waitFor();
  await expectOffered('ability-tab-agents');

  await page.goto(`${app.platform.url}/settings/account`);
  await page.getByTestId('settings-account-logout').waitFor();
  await expectOffered('settings-account-analytics');

  await page.goto(`${app.platform.url}/settings/profiles`);
  await page.getByTestId('model-tab-usage').click();
  await page.getByTestId('model-usage-select-vision').click();
  await page.getByTestId('model-pick-vision-auto').waitFor();
  await expectOffered('model-own-endpoint-vision');
});

async function shownOf(page: Page, ids: string[]): Promise<string[]> {
  const shown = await Promise.all(ids.map((id) => page.getByTestId(id).filter({ visible: true }).count()));
  return ids.filter((_, index) => shown[index]);
}
