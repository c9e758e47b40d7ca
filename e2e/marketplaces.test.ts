/** The marketplaces of a machine. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
/**
 * Set anew before a test. press and type read it at the moment they are called, so they act on the
 * page of the running test.
 */
let page: Page;
beforeAll(async () => {
  app = await startTestApp();
});
beforeEach(async () => {
  page = await openHome(app, DESKTOP);
  await page.getByTestId('open-skills').click();
  await page.getByTestId('ability-tab-skills').click();
});
// If the start fails, app stays undefined, and the optional call keeps this hook from adding an
// error of its own.
afterAll(() => app?.close());

const press = (testId: string) => page.getByTestId(testId).click();
const type = (testId: string, text: string) => page.getByTestId(testId).fill(text);

test('a marketplace is added, replaced only on confirmation, and reset', async () => {
  const menu = async (entry: string) => {
    await press('market-settings-skillhub');
    await press(`market-menu-${entry}`);
  };
  await menu('add');
  // This is refused by the editor, which stays open: the next address goes into the same field
  // without another trip through the menu.
  await type('market-url', 'nowhere');
  await press('market-save');
  await page.getByText('nowhere is no address.').waitFor();
  await type('market-url', 'https://skills.example/mine');
  await press('market-save');
  // The editor leaves once the address is accepted, so this wait keeps the next menu from opening
  // too early.
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });

  await menu('add');
  await type('market-url', 'https://skills.example/other');
  await press('market-save');
  await page.getByText('https://skills.example/mine will be replaced').waitFor();
  // Without exact, the name would match as a part of longer names too, whatever their case.
  await page.getByRole('button', { name: 'Replace', exact: true }).click();
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });

  await menu('settings');
  expect(await page.getByTestId('market-url').inputValue()).toBe('https://skills.example/other');
  await press('market-reset');
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });
  // Opened directly, since menu() would go on to press an entry, while the text wanted here stands
  // in the open menu itself.
  await page.getByTestId('market-settings-skillhub').click();
  await page.getByText('Uses the built-in default').waitFor();
  await page.keyboard.press('Escape');
});
