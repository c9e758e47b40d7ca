/** The controls around a composer's text: the goal, the context, the model. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openEmptyConversation } from './support/chatList';
import { answerDialog } from './support/page';
import { recordTraffic } from './support/recordTraffic';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('a message in goal mode sets a goal, which is paused, given a budget and cleared on its machine', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  await field.fill('/goal');
  await field.press('Enter');
  await conversation.getByTestId('goal-toolbar-button').waitFor();
  await field.fill('Weed the bed, slow and steady');
  await field.press('Enter');

  const line = conversation.getByTestId('goal-status-line');
  await line.getByText('Weed the bed, slow and steady').waitFor();
  await line.getByRole('button', { name: 'Pause' }).click();
  await line.getByText('Paused').waitFor();
  await conversation.getByTestId('goal-toolbar-button').click();
  await page.getByRole('button', { name: 'Set budget' }).click();
  await page.getByRole('dialog').getByRole('textbox').fill('50,000');
  await page.keyboard.press('Enter');
  const goalOnMachine = () =>
    app.platform.machine.call({ scope: 'empty-conversation', method: 'get-goal', params: {} });
  await expect.poll(goalOnMachine).toMatchObject({ status: 'paused', tokenBudget: 50_000 });

  await app.platform.faults.cause({ answer: { to: 'set-goal', error: 'Disk full' } });
  await line.getByRole('button', { name: 'Edit goal' }).click();
  const objective = page.getByTestId('goal-edit-objective');
  await objective.fill('Weed half the bed');
  await page.getByTestId('goal-edit-save').click();
  await page.getByRole('dialog').getByText('Disk full').waitFor();
  await answerDialog(page, 'OK');
  expect(await objective.inputValue()).toBe('Weed half the bed');
  await page.getByTestId('goal-edit-save').click();
  await objective.waitFor({ state: 'detached' });
  await expect.poll(goalOnMachine).toMatchObject({ objective: 'Weed half the bed' });

  // The address is the persona's by now, and would lead to its main conversation.
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await line.getByText('Paused').waitFor();
  await line.getByRole('button', { name: 'Clear goal' }).click();
  await answerDialog(page, 'Clear');
  await line.waitFor({ state: 'detached' });
  await expect.poll(goalOnMachine).toBeNull();
});

test('/compact shows its progress, and the model and its effort are chosen for the conversation', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  const compact = async () => {
    await field.fill('/compact');
    await field.press('Enter');
  };
  const feedback = conversation.getByTestId('compact-feedback');
  await compact();
  await feedback.getByText('nothing to compact').waitFor();
  await field.fill('hello');
  await field.press('Enter');
  await conversation.getByText('I am only a stand-in').last().waitFor();
  await conversation.getByTestId('chat-send').waitFor();
  await compact();
  await feedback.getByText('Compacting').waitFor();
  await feedback.getByText('2500 → 500').waitFor();

  const model = conversation.getByTestId('agent-input-model-button');
  await model.click();
  await page.getByTestId('profile-picker-model-stand-in-thinking').click();
  await model.getByText('Stand-in, thinking').waitFor();
  const effort = conversation.getByTestId('agent-input-effort-chip');
  await effort.click();
  await page.getByTestId('effort-high').click();
  await effort.getByText('High').waitFor();
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await effort.getByText('High').waitFor();
  await model.getByText('Stand-in, thinking').waitFor();
});

test('an empty conversation offers tasks, which go into the composer', async () => {
  const { conversation, field } = await openEmptyConversation(app);
  await conversation.getByTestId('starter-file-review').click();
  expect(await field.inputValue()).toContain('review the relevant project files');
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true);
});

test('Shift+Tab cycles through the permission modes, and still moves the focus back through the page', async () => {
  const { page, conversation, field } = await openEmptyConversation(app);
  const hasFocus = () => field.evaluate((element) => element === document.activeElement);
  const mode = conversation.getByTestId('permission-mode');
  const notice = conversation.getByTestId('permission-mode-notice');
  await mode.waitFor();
  await expect.poll(hasFocus).toBe(true);
  // The app has put the focus there, and the user may only want to go on.
  await page.keyboard.press('Shift+Tab');
  expect(await hasFocus()).toBe(false);
  await field.click();
  for (const name of ['Accept Edits', 'Plan Mode']) {
    await page.keyboard.press('Shift+Tab');
    await notice.getByText(name).waitFor();
    await mode.getByText(name).waitFor();
    expect(await hasFocus()).toBe(true);
  }
  await page.keyboard.press('Shift+Tab');
  await mode.getByText('Default').waitFor();
  expect(await hasFocus()).toBe(false);

  // Moving the focus through the page changes nothing.
  await page.keyboard.press('Tab');
  expect(await hasFocus()).toBe(true);
  await page.keyboard.press('Shift+Tab');
  expect(await hasFocus()).toBe(false);
  expect(await mode.innerText()).toContain('Default');

  // While the agent asks for a right, the key leads to the answers.
  await field.click();
  await page.keyboard.type('edit the plan');
  await page.keyboard.press('Enter');
  const request = conversation.getByTestId('permission-request');
  await request.waitFor();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Shift+Tab');
  expect(await request.evaluate((card) => card.contains(document.activeElement))).toBe(true);
  expect(await mode.innerText()).toContain('Default');
});

test('the MCP servers that another device has just chosen stay, though their list comes late', async () => {
  const call = (method: string, params: Record<string, unknown>) =>
    app.platform.machine.call({ scope: 'empty-conversation', method, params });
  await call('set-session-mcp-servers', { serverIds: ['clock_', 'weather_'] });
  const { page, field } = await openEmptyConversation(app);
  await field.waitFor();
  const { wire } = recordTraffic(page);
  const asked = () =>
    wire.filter((sent) => sent.includes('empty-conversation:get-session-mcp-servers')).length;
  await app.platform.faults.cause({
    answer: { to: 'get-session-mcp-servers', ran: true, delayMs: 2_000, times: 2 },
  });
  await page.reload();
  await expect.poll(asked).toBe(1);
  await call('set-session-mcp-servers', { serverIds: ['weather_'] });
  await expect.poll(asked).toBe(2);
  const chosen = await call('get-session-mcp-servers', {});
  expect(chosen).toMatchObject({ activeServerIds: ['weather_'] });
});
