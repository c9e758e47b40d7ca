/** What each edition of the app shows and hides. */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PHONE, signIn, startTestApp, type TestApp } from './support/app';
import { chatList } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const OPEN = ['login-primary-button', 'workbench-mic', 'settings-quota-balance', 'ability-tab-agents'];

test.each([
  ['standard', 'NorvoHost', OPEN],
  ['global', 'NorvoHost', OPEN],
  ['orlet', 'Norvo Orlet', OPEN],
  ['tulv', 'Tulv', ['login-email-input', 'settings-row-hosted-machines', 'ability-tab-agents']],
  ['vessu', 'Norvo Vessu', ['login-email-input']],
])('the %s edition shows what it offers', async (edition, name, offers) => {
  const page = await app.open(PHONE, '/', { edition });
  const shown: string[] = [];
  const note = async (...ids: string[]) => {
    for (const id of ids) if (await page.getByTestId(id).filter({ visible: true }).count()) shown.push(id);
  };

  await page.getByText(name, { exact: true }).waitFor();
  await page.getByTestId('login-primary-button').or(page.getByTestId('login-email-input')).waitFor();
  await note('login-primary-button', 'login-email-input');

  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
  // The microphone comes with what the first screen does without.
  await page.waitForLoadState('networkidle');
  await note('workbench-mic');

  await page.getByTestId('open-drawer').click();
  await page.getByTestId('open-settings').click();
  await page.getByTestId('settings-row-usage').waitFor();
  await page.waitForLoadState('networkidle');
  await note('settings-quota-balance', 'settings-row-hosted-machines');

  await page.goto(`${app.platform.url}/skills`);
  await page.getByTestId('ability-tab-skills').waitFor();
  await note('ability-tab-agents');
  expect(shown).toEqual(offers);
});
