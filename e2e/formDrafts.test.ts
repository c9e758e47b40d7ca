import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerDialog, shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
afterAll(() => app?.close());

test("another dialog and the browser's Back leave the form of a new persona as it was, until it is cancelled", async () => {
  const page = await openHome(app, DESKTOP);
  await send(page, 'hello');
  const fork = chatList(page).getByTestId('agent-message-fork').last();
  await fork.waitFor({ state: 'attached' });
  await app.platform.faults.cause({
    answer: { to: 'create-fork-thread', delayMs: 3000, error: 'Disk full' },
  });
  await page.getByTestId('agent-message').last().hover();
  await fork.click();

  await shown(page, 'new-wobba').click();
  await page.getByTestId('new-wobba-name').fill('Basil');
  await page.getByTestId('new-wobba-workdir').fill('~/herbs');
  await page.getByRole('dialog').getByText('Disk full').waitFor();
  await answerDialog(page, 'OK');

  expect(await page.getByTestId('new-wobba-name').inputValue()).toBe('Basil');
  await page.goBack();
  await shown(page, 'new-wobba').click();
  expect(await page.getByTestId('new-wobba-name').inputValue()).toBe('Basil');
  expect(await page.getByTestId('new-wobba-workdir').inputValue()).toBe('~/herbs');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await shown(page, 'new-wobba').click();
  expect(await page.getByTestId('new-wobba-name').inputValue()).toBe('');
});

test('Back and Forward leave what was typed, for its machine alone, until it is cancelled', async () => {
  const page = await openHome(app, DESKTOP);
  await shown(page, 'open-settings').click();
  await shown(page, 'settings-nav-usage').click();
  await shown(page, 'settings-nav-mcp').click();
  const name = shown(page, 'mcp-name');
  await shown(page, 'mcp-add').click();
  await name.fill('garden-tools');
  await page.goBack();
  await name.waitFor({ state: 'detached' });
  await page.goForward();
  expect(await name.inputValue()).toBe('garden-tools');
  await shown(page, 'mcp-machine').and(page.locator('[aria-pressed=false]')).click();
  await shown(page, 'mcp-add').click();
  expect(await name.inputValue()).toBe('');

  await shown(page, 'settings-nav-theme').click();
  await shown(page, 'theme-import').click();
  const text = page.getByTestId('theme-import-text');
  await text.fill('{ "id": "custom:mine"');
  // Back also closes a dialog, which cancels nothing.
  await page.goBack();
  await text.waitFor({ state: 'detached' });
  await shown(page, 'theme-import').click();
  expect(await text.inputValue()).toBe('{ "id": "custom:mine"');
  await answerDialog(page, 'Cancel');
  await shown(page, 'theme-import').click();
  expect(await text.inputValue()).toBe('');
});

test('a goal stays in its dialog until the machine has taken it', async () => {
  const page = await openHome(app, DESKTOP);
  await page.getByTestId('new-conversation').click();
  await page.getByText('Start with a goal').click();
  const goal = page.getByTestId('goal-edit-objective');
  await goal.fill('Weed every bed');
  await app.platform.faults.cause({ answer: { to: 'spawn-pellu-session', error: 'Disk full' } });
  await page.getByTestId('goal-edit-save').click();
  await page.getByRole('dialog').getByText('Disk full').waitFor();
  await answerDialog(page, 'OK');
  expect(await goal.inputValue()).toBe('Weed every bed');
  await page.getByTestId('goal-edit-save').click();
  await goal.waitFor({ state: 'detached' });
  await chatList(page).getByText('closer to the goal: Weed every bed').first().waitFor();
});
