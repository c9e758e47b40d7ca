/** The tabs of a persona's details with settings, switches and lists. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openChat, send } from './support/chatList';
import { answerDialog } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const showTab = (page: Page, section: string) =>
  page.goto(`${app.platform.url}/session/clover-main/details?section=${section}`);

/** The agent's own description of its setup. */
const askForSetup = async (page: Page) => {
  await page.goto(`${app.platform.url}/session/clover-main`);
  await send(page, 'tell me your setup');
};

test("a persona's settings are stored, and its agent follows them", async () => {
  const page = await openChat(app, 'clover-main', PHONE);
  await page.getByTestId('glass-header-profile').filter({ visible: true }).click();
  await page.getByTestId('detail-tab-memory').waitFor();
  await showTab(page, 'settings');
  await page.getByTestId('settings-model').click();
  await page.getByTestId('profile-picker-model-stand-in-thinking').click();
  await page.getByTestId('effort-high').click();
  await page.getByTestId('effort-hint').getByText('Thinks and plans more').waitFor();

  const mode = page.getByTestId('settings-permission-bypassPermissions');
  await mode.click();
  await expect.poll(() => mode.getAttribute('aria-checked')).toBe('true');

  const name = page.getByTestId('settings-name');
  const save = page.getByTestId('settings-name-save');
  await name.fill('  Clover ');
  expect(await save.isDisabled()).toBe(true);
  await name.fill('Pip');
  await save.click();
  await page.getByRole('dialog').getByText('the name is taken').waitFor();
  await answerDialog(page, 'OK');
  await name.fill('Thyme');
  await save.click();
  const panel = page.getByTestId('conversation-details');
  await panel.getByText('Thyme', { exact: true }).waitFor();

  await page.getByTestId('wobba-color-2').press('ArrowDown');
  await expect.poll(() => page.getByTestId('wobba-color-3').getAttribute('aria-checked')).toBe('true');
  await page.getByTestId('settings-workdir').click();
  await page.getByTestId('directory-picker-parent').click();
  await page.getByTestId('directory-recipe-book').click();
  await page.getByTestId('directory-picker-path').getByText('recipe-book').waitFor();
  await page.getByTestId('directory-picker-use').click();
  await panel.getByText('~/recipe-book').first().waitFor();

  await page.reload();
  await panel.getByText('Thyme', { exact: true }).waitFor();
  await panel.getByText('~/recipe-book').first().waitFor();
  await expect.poll(() => mode.getAttribute('aria-checked')).toBe('true');

  await askForSetup(page);
  const conversation = page.getByTestId('conversation-clover-main');
  await conversation.getByText('Model: stand-in-thinking').waitFor();
  await conversation.getByText('Effort: high').waitFor();
  await conversation.getByText('Permission mode: bypassPermissions').waitFor();
  await send(page, 'run pwd');
  const rows = { scope: 'clover-main', method: 'get-session-messages', params: { limit: 10 } };
  await expect
    .poll(async () => JSON.stringify(await app.platform.machine.call(rows)))
    .toMatch(/stdout[\\":]+[^"]*\/recipe-book/);
});

test('full permission that was given by mistake is taken back before its answer comes', async () => {
  const page = await openChat(app, 'clover-beans', DESKTOP);
  await page.goto(`${app.platform.url}/session/clover-beans/details?section=settings`);
  const isChosen = (mode: string) =>
    expect.poll(() => page.getByTestId(`settings-permission-${mode}`).getAttribute('aria-checked'));
  await isChosen('default').toBe('true');
  // The agent gets the first choice last, and for a while nothing after it.
  for (const delayMs of [4_000, 0, 2_000]) {
    await app.platform.faults.cause({ answer: { to: 'set-permission-mode', delayMs } });
  }
  await page.getByTestId('settings-permission-bypassPermissions').click();
  await isChosen('bypassPermissions').toBe('true');
  await page.getByTestId('settings-permission-default').click();
  await isChosen('default').toBe('true');
  const modeOnMachine = async () => {
    const { machine } = app.platform;
    const params = { id: 'clover-beans' };
    return JSON.stringify(await machine.call({ scope: machine.id, method: 'get-session', params }));
  };
  await expect.poll(modeOnMachine, { timeout: 8_000 }).toContain('"permissionMode":"bypassPermissions"');
  await expect.poll(modeOnMachine, { timeout: 8_000 }).toContain('"permissionMode":"default"');
});

test("a permission mode that a running agent has refused isn't reported as saved", async () => {
  const page = await openChat(app, 'pip-main', DESKTOP);
  await send(page, 'setup restart');
  await page.getByText('now waits for a restart').waitFor();
  await page.goto(`${app.platform.url}/session/pip-main/details?section=settings`);
  await page.getByTestId('settings-permission-plan').click();
  const alert = page.getByRole('dialog').filter({ hasText: 'Could not change this' });
  await alert.getByText('This session cannot change its permission mode at runtime.').waitFor();
  await alert.getByRole('button', { name: 'OK' }).click();
  expect(await page.getByTestId('settings-permission-default').getAttribute('aria-checked')).toBe('true');

  // Deleting a persona closes its panel and its conversation.
  await page.getByTestId('wobba-delete').click();
  await answerDialog(page, 'Delete');
  await page.getByTestId('conversation-welcome').filter({ visible: true }).waitFor();
  expect(new URL(page.url()).pathname).toBe('/');
});

test('scheduled tasks are paused, run and deleted; a failure is reported and leaves them unchanged', async () => {
  const page = await openChat(app, 'clover-main', DESKTOP);
  await showTab(page, 'schedule');
  const report = page.getByTestId('scheduled-task').filter({ hasText: 'Garden report' });
  await report.getByTestId('schedule-toggle').click();
  await report.getByText('Paused').waitFor();
  await report.getByTestId('schedule-run').click();
  await report.getByText('Last run:').waitFor();

  const remove = async () => {
    await report.getByTestId('schedule-delete').click();
    await answerDialog(page, 'Delete');
  };
  await app.platform.faults.cause({ answer: { to: 'delete-scheduled-task', error: 'The disk is full' } });
  await remove();
  const alert = page.getByRole('dialog').filter({ hasText: 'The disk is full' });
  await alert.getByRole('button', { name: 'OK' }).click();
  await remove();
  await report.waitFor({ state: 'detached' });
  await page.getByTestId('scheduled-task').getByText('Warn of frost').waitFor();
});

test('where a machine keeps no tasks, the plan of a persona shows, with its finished steps in pages', async () => {
  const page = await openChat(app, 'clover-main', PHONE);
  await send(page, 'old chores');
  await page.getByText('Open the app anew').waitFor();
  await showTab(page, 'todos');
  await page.getByTestId('todo-in_progress').getByText('Pull the weeds').waitFor();
  await page.getByTestId('todos-completed').getByText('Completed 120').click();
  const done = page.getByTestId('todo-completed');
  await expect.poll(() => done.count()).toBe(50);
  await page.getByTestId('todos-more').click();
  await expect.poll(() => done.count()).toBe(100);
  await page.getByTestId('todos-more').click();
  await expect.poll(() => done.count()).toBe(120);
  expect(await page.getByTestId('todos-more').count()).toBe(0);
});
