import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerDialog, shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLaptop: true });
});
afterAll(() => app?.close());

test('another dialog leaves the form of a new persona as it was', async () => {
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
  expect(await page.getByTestId('new-wobba-workdir').inputValue()).toBe('~/herbs');
});

test('a goal that could not be started is asked for again with its words', async () => {
  const page = await openHome(app, DESKTOP);
  await page.getByTestId('new-conversation').click();
  await page.getByText('Start with a goal').click();
  const goal = page.getByRole('dialog').getByRole('textbox');
  await goal.fill('Weed every bed');
  await app.platform.faults.cause({ answer: { to: 'spawn-pellu-session', error: 'Disk full' } });
  await answerDialog(page, 'Start');
  await page.getByRole('dialog').getByText('Disk full').waitFor();
  expect(await goal.inputValue()).toBe('Weed every bed');
  await answerDialog(page, 'Start');
  await chatList(page).getByText('closer to the goal: Weed every bed').first().waitFor();
});

test('a prompt that is being written outlives its page, and a press beside its dialog', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/settings/scheduled-tasks`);
  await page.getByTestId('scheduled-tasks-new').click();
  await page.getByTestId('new-task-prompt').fill('Look for frost. Then tell me.');
  await page.getByTestId('scheduled-task-frost-warning').click();
  await page.getByTestId('task-edit').click();
  await page.getByTestId('task-prompt').fill('Warn me twice.');
  await page.goBack();
  expect(await page.getByTestId('new-task-prompt').inputValue()).toBe('Look for frost. Then tell me.');
  await page.getByTestId('scheduled-task-frost-warning').click();
  expect(await page.getByTestId('task-prompt').inputValue()).toBe('Warn me twice.');

  await page.getByTestId('task-save').click();
  await page.getByTestId('task-edit').click();
  expect(await page.getByTestId('task-prompt').inputValue()).toBe('Warn me twice.');

  await shown(page, 'open-settings').click();
  await page.getByTestId('settings-nav-mcp').click();
  await page.getByTestId('mcp-add').click();
  await page.getByTestId('mcp-name').fill('Beans');
  await page.getByTestId('mcp-machine').filter({ hasText: 'laptop' }).click();
  await page.getByTestId('mcp-form').waitFor({ state: 'detached' });
  await page.getByTestId('settings-nav-theme').click();
  await page.getByTestId('settings-nav-mcp').click();
  await page.getByTestId('mcp-machine').filter({ hasNotText: 'laptop' }).click();
  expect(await page.getByTestId('mcp-name').inputValue()).toBe('Beans');
  await page.getByTestId('mcp-save').click();
  await page.getByTestId('mcp-server-beans').waitFor();
  await page.getByTestId('mcp-add').click();
  expect(await page.getByTestId('mcp-name').inputValue()).toBe('');

  await shown(page, 'open-scheduled-tasks').click();
  await shown(page, 'new-wobba').click();
  await page.getByTestId('new-wobba-name').waitFor();
  await page.keyboard.type('Basil');
  await page.mouse.click(20, 400);
  await page.goBack();
  expect(await page.getByTestId('new-wobba-name').inputValue()).toBe('Basil');
  await page.keyboard.press('Escape');
  await page.getByTestId('new-wobba-name').waitFor({ state: 'detached' });
});
