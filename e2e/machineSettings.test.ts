/** Settings of a machine whose pages are still to come: marketplaces, models for decisions and videos, the catalogue. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

const KEY = 'sk-typed-in-the-open';

let app: TestApp;
let page: Page;
beforeAll(async () => {
  app = await startTestApp();
});
beforeEach(async () => {
  page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/dev/controls`);
});
afterAll(() => app?.close());

const press = (testId: string) => page.getByTestId(testId).click();
const type = (testId: string, text: string) => page.getByTestId(testId).fill(text);

test('a marketplace is added, replaced only on confirmation, and reset', async () => {
  const menu = async (entry: string) => {
    await press('market-settings-skillhub');
    await press(`market-menu-${entry}`);
  };
  await menu('add');
  await type('market-url', 'nowhere');
  await press('market-save');
  await page.getByText('nowhere is no address.').waitFor();
  await type('market-url', 'https://skills.example/mine');
  await press('market-save');
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });

  await menu('add');
  await type('market-url', 'https://skills.example/other');
  await press('market-save');
  await page.getByText('https://skills.example/mine will be replaced').waitFor();
  await page.getByRole('button', { name: 'Replace', exact: true }).click();
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });

  await menu('settings');
  expect(await page.getByTestId('market-url').inputValue()).toBe('https://skills.example/other');
  await press('market-reset');
  await page.getByTestId('market-editor').waitFor({ state: 'detached' });
  await page.getByTestId('market-settings-skillhub').click();
  await page.getByText('Uses the built-in default').waitFor();
  await page.keyboard.press('Escape');
});

test('typed keys reach the machine sealed, for decisions as for videos', async () => {
  const told: string[] = [];
  page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => told.push(String(payload))));
  page.on('request', (request) => told.push(request.postData() ?? ''));
  page.on('console', (line) => told.push(line.text()));
  await page.reload();

  await press('decision-key-edit-own-key');
  await type('decision-key-ref-own-key', 'secret://vault/unknown');
  await press('decision-key-save-own-key');
  await page.getByText('The vault has no entry secret://vault/unknown.').waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await press('decision-key-edit-own-key');
  await press('decision-key-edit-own-key');
  // Pasted as a person does it, into a field that proposes a reference.
  await press('decision-key-ref-own-key');
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toBe('secret://vault/judge');
  await page.keyboard.insertText(KEY);
  await press('decision-key-save-own-key');
  await page.getByTestId('decision-key-clear-own-key').waitFor();
  await press('decision-backend-own-key');
  await page.locator('[data-testid=decision-backend-own-key][aria-selected=true]').waitFor();

  await press('video-backend-add');
  await type('video-backend-model', 'Own videos');
  await type('video-backend-url', 'https://video.example');
  await type('video-backend-credential', KEY);
  await press('video-backend-save');
  const remove = page.getByRole('button', { name: 'Delete Own videos' });
  await remove.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  await remove.waitFor({ state: 'detached' });

  told.push(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage])));
  expect(told.join()).toContain('set-decision-key');
  expect(told.join()).not.toContain(KEY);
});

test('the catalogue of managed models is replaced and restored', async () => {
  await press('profiles-more');
  await press('profiles-more-catalog');
  const json = page.getByTestId('catalog-json');
  await expect.poll(() => json.inputValue()).toContain('stand-in-team');
  await json.fill('{}');
  await press('catalog-save');
  await page.getByText('The model catalog must be a JSON array').waitFor();
  await json.fill('[]');
  await press('catalog-save');
  await expect.poll(() => json.inputValue()).toBe('[]');
  await press('catalog-reset');
  await expect.poll(() => json.inputValue()).toContain('stand-in-team');
});
