import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app.close());

const task = (page: Page, title: string) =>
  page.getByTestId(/^task-(?:item|thread|card):/).filter({ hasText: title });
const group = (page: Page, key: string) => page.getByTestId(`task-group-${key}`);

const openTasks = (page: Page, sessionId: string) =>
  page.goto(`${app.platform.url}/session/${sessionId}/details?section=progress`);

test("a persona's task leads to its thread and back in one step, and can be removed", async () => {
  const page = await openHome(app);
  await openTasks(page, 'clover-main');
  await group(page, 'done').waitFor();
  expect(await group(page, 'needsYou').innerText()).toContain('Which colour shall it have?');

  await app.platform.faults.cause({ answer: { to: 'wobba-work-items-page', error: 'The disk is full' } });
  await page.getByTestId('task-done-toggle').click();
  await page.getByTestId('task-done-more').click();
  await page.getByText('Could not load. Tap to try again.').click();
  await task(page, 'Water the beds 30 weeks ago').waitFor();

  await task(page, 'Collect recipes').click();
  await page.getByTestId('task-row-t:clover-beans').click();
  await page.getByTestId('task-panel-thread').getByText('The stew keeps for three days.').waitFor();
  await page.getByTestId('task-panel-thread').getByTestId('task-page-close').click();
  await page.getByTestId('conversation-details').waitFor({ state: 'detached' });

  await openTasks(page, 'clover-main');
  await page.getByTestId('task-done-toggle').click();
  await page.getByTestId('task-done-more').click();
  await task(page, 'Water the beds 30 weeks ago').click();
  await page.getByTestId('task-remove').click();
  await page.getByRole('button', { name: 'Remove task' }).last().click();
  await page.getByTestId('task-panel-detail').waitFor({ state: 'detached' });
  await task(page, 'Water the beds 31 weeks ago').waitFor();
  expect(await task(page, 'Water the beds 30 weeks ago').count()).toBe(0);
});

test('delegated work shows its progress, and a card is answered on its page', async () => {
  const page = await openHome(app);
  await send(page, 'dispatch decide with me');
  await openTasks(page, 'welcome');
  await task(page, 'Plan the spring beds').filter({ hasText: '1 running' }).click();
  await page
    .getByTestId(/^task-row-c:/)
    .first()
    .click();
  const card = page.getByTestId('task-panel-card');
  await card.getByText('Beans', { exact: true }).click();
  await card.getByRole('button', { name: 'Submit' }).click();
  await card.waitFor({ state: 'detached' });
  await page
    .getByTestId(/^task-row-c:/)
    .filter({ hasText: '→' })
    .waitFor();
  await page.getByTestId('task-status').getByText('To review').waitFor();
});

test('a new task begins in the folder that the user picks, or makes', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/clover-main/details`);
  await page.getByTestId('wobba-new-task').click();
  await page.getByTestId('new-task-browse').click();
  await page.getByTestId('directory-picker-parent').click();
  await page.getByTestId('directory-recipe-book').waitFor();
  await page.getByTestId('directory-picker-name').fill('greenhouse');
  await page.getByTestId('directory-picker-create').click();
  // The new thread opens in place of the conversation and its details.
  await page.getByTestId('conversation-details').waitFor({ state: 'detached' });
  await send(page, 'A first word in the greenhouse');
  await page.getByText('A first word').first().waitFor();

  await page.goto(`${app.platform.url}/session/clover-main/new-task`);
  await page
    .getByTestId(/^new-task-project-/)
    .filter({ hasText: 'greenhouse' })
    .waitFor();
});

test.each(['task/item:x', 'card/x'])(
  'the address of a page of a deleted conversation says that it was deleted: %s',
  async (path) => {
    const page = await openHome(app);
    await page.goto(`${app.platform.url}/session/no-such-conversation/${path}`);
    await page
      .getByTestId(/^task-panel-/)
      .getByText('Session has been deleted')
      .waitFor();
  },
);

test("a slow removal only navigates back if its task's page is still open", async () => {
  const page = await openHome(app);
  await openTasks(page, 'clover-main');
  await task(page, 'Collect recipes').click();
  await app.platform.faults.cause({ answer: { to: 'wobba-task-remove', delayMs: 1500 } });
  await page.getByTestId('task-remove').click();
  await page.getByRole('button', { name: 'Remove task' }).last().click();
  await page.getByTestId('task-panel-detail').getByTestId('task-page-back').click();
  await task(page, 'Collect recipes').waitFor();
  await task(page, 'Collect recipes').waitFor({ state: 'detached' });
  await group(page, 'done').waitFor();
});
