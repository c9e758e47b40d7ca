/** Models with the user's own keys: found at a provider, changed, and copied from another computer. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';

let app: TestApp;
let page: Page;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
beforeEach(async () => {
  page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/settings/profiles?machineId=${app.platform.machine.id}`);
});
afterAll(() => app?.close());

const press = (testId: string) => page.getByTestId(testId).click();
const type = (testId: string, text: string) => page.getByTestId(testId).fill(text);
const confirm = async (text: string | RegExp) => {
  await page.getByText(text).waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
};
const add = async (entry: 'key' | 'import') => {
  await press('model-source-add');
  await press(`model-source-add-${entry}`);
};

test('a gateway lists its models, and the selected ones are added once', async () => {
  await add('key');
  await press('profile-brand-trigger');
  await press('profile-brand-option-custom');
  await type('profile-api-key', 'a wrong key');
  await type('profile-custom-base-url', 'https://gateway.example/own/v1');
  await press('profile-fetch-models');
  await page.getByText('The provider does not accept this key.').waitFor();

  await type('profile-api-key', 'sk-good-77aa');
  await press('profile-catalog-dialect-new-api');
  await press('profile-fetch-models');
  await press('profile-discovered-group-thrifty');
  await press('profile-discovered-model-alder-mini');
  await type('profile-discovered-model-search', 'yew small');
  // The model is in three groups.
  await page.getByTestId('profile-discovered-model-yew-small').first().click();
  await page.getByTestId('profile-import-compress-yew-small').first().click();
  expect(await page.getByTestId('profile-save').count()).toBe(0);
  await press('profile-add-selected-models');
  await confirm('Models added: 2. Already there and skipped: 0.');
  await page.getByText('Yew small').first().waitFor();
});

test('the focused field stays visible above the soft keyboard', async () => {
  await page.setViewportSize({ width: 390, height: 844 });
  await add('key');
  const field = page.getByTestId('profile-name');
  await field.click();
  await page.setViewportSize({ width: 390, height: 480 });
  const gap = async () => {
    const [body, name] = [await page.getByTestId('profile-editor').boundingBox(), await field.boundingBox()];
    return body && name ? body.y + body.height - name.y - name.height : -1;
  };
  await expect.poll(gap).toBeGreaterThanOrEqual(0);
});

test('a profile keeps its key, its address and the other typed values', async () => {
  const edit = () => page.getByTestId(/^model-edit-discovered-.*-alder-mini$/).click();
  await edit();
  await type('profile-name', 'Alder for notes');
  await page.getByTestId('profile-chat-temperature').fill('');
  await page.getByTestId('profile-chat-temperature').pressSequentially('0.75');
  await page.getByTestId('profile-chat-temperature').press('Enter');
  await page.getByTestId('profile-editor').waitFor({ state: 'detached' });
  await page.getByText('Alder for notes').first().waitFor();
  await edit();
  expect(await page.getByTestId('profile-chat-temperature').inputValue()).toBe('0.75');
  expect(await page.getByTestId('profile-chat-base-url').inputValue()).toBe('https://gateway.example/own/v1');
  await page.keyboard.press('Escape');
  await page.getByText('77aa').first().waitFor();
});

test('a profile that was changed elsewhere keeps that change, and is deleted everywhere', async () => {
  const other = await page.context().newPage();
  await other.goto(page.url());
  const edit = (on: Page) => on.getByTestId(/^model-edit-discovered-.*-alder-mini$/).click();
  const save = async (on: Page) => {
    await on.getByTestId('profile-save').click();
    await on.getByTestId('profile-editor').waitFor({ state: 'detached' });
  };
  await edit(page);
  await edit(other);
  await other.getByTestId('profile-chat-base-url').fill('https://gateway.example/moved/v1');
  await save(other);
  await type('profile-name', 'Alder for letters');
  await save(page);
  await other.getByText('Alder for letters').first().waitFor();
  await edit(page);
  expect(await page.getByTestId('profile-chat-base-url').inputValue()).toBe(
    'https://gateway.example/moved/v1',
  );

  await press('profile-delete');
  await page.getByText('Delete "Alder for letters"? This cannot be undone.').waitFor();
  await page.getByRole('dialog').last().getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByTestId('profile-editor').waitFor({ state: 'detached' });
  for (const window of [page, other]) {
    await window.getByText('Alder for letters').first().waitFor({ state: 'detached' });
  }
  await other.close();
});

test('profiles of the laptop are copied, and a second time under new names', async () => {
  await add('import');
  await press('profile-import-travel-maps');
  await press('profile-import-selected');
  await confirm('2 profiles imported');
  await page.getByText('Travel guide').first().waitFor();

  await add('import');
  await page.getByText('A profile with this ID is there already').first().waitFor();
  await press('profile-import-all');
  await press('profile-import-all');
  await press('profile-import-travel-captions');
  await press('profile-import-travel-captions');
  await press('profile-import-selected');
  await confirm('3 profiles imported');
  await page.getByText('Travel guide (copy)').first().waitFor();
});
