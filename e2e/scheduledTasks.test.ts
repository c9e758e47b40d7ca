/** The scheduled tasks of a machine: created, changed, run, paused and deleted. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { openHome } from './support/chatList';
import { answerDialog, answerRequest, shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const press = (page: Page, testId: string) => page.getByTestId(testId).click();
/** Answers the question that "Delete" asks in its own place, where the second click of a double click doesn't count. */
const confirmDeletion = async (page: Page) => {
  await page.waitForTimeout(500);
  await press(page, 'task-delete');
};
test('a task is made, moved, run, paused and deleted', async () => {
  const page = await openHome(app, DESKTOP);
  await press(page, 'open-scheduled-tasks');
  const list = page.getByTestId('screen-scheduled-tasks');
  await list.getByText('Garden report').waitFor();

  await press(page, 'scheduled-tasks-new');
  await page.getByTestId('new-task-name').fill('Morning weather');
  await page.getByTestId('new-task-prompt').fill('Tell me the weather.');
  expect(await page.getByTestId('new-task-create').isDisabled()).toBe(true);
  await page.getByTestId('new-task-cron').fill('0 9 * * 1-5');
  // The button also closes the form, which keeps its text.
  await press(page, 'scheduled-tasks-new');
  await page.getByTestId('scheduled-task-composer').waitFor({ state: 'detached' });
  await press(page, 'scheduled-tasks-new');
  await press(page, 'new-task-create');
  await list.getByText('Weekdays · 09:00').waitFor();

  await page.getByTestId('scheduled-tasks-search').fill('morning');
  await list.getByText('Garden report').waitFor({ state: 'detached' });
  await list.getByText('Morning weather').click();
  await press(page, 'scheduled-task-back');
  expect(await page.getByTestId('scheduled-tasks-search').inputValue()).toBe('morning');
  await list.getByText('Morning weather').click();
  const task = page.getByTestId('scheduled-task-detail');
  await task.getByText('Tell me the weather.').waitFor();

  await press(page, 'task-edit');
  await page.getByTestId('schedule-hour').fill('10');
  await page.getByTestId('task-prompt').fill('Tell me about the rain.');
  await app.platform.faults.cause({ answer: { to: 'update-scheduled-task', error: 'The disk is full' } });
  await press(page, 'task-save');
  await page.getByRole('dialog').getByText('The disk is full').waitFor();
  await answerDialog(page, 'OK');
  await press(page, 'task-save');
  await task.getByText('Tell me about the rain.').waitFor();
  await task.getByText('Monday to Friday at 10:00').waitFor();

  await press(page, 'task-run');
  await task.getByText('OK', { exact: true }).waitFor();
  await press(page, 'task-toggle');
  await page.getByTestId('task-state').getByText('Paused').waitFor();

  await press(page, 'task-open-run');
  await page.getByText('Tell me about the rain.').filter({ visible: true }).first().waitFor();
  await press(page, 'open-scheduled-tasks');

  await list.getByText('Morning weather').click();
  await app.platform.faults.cause({ answer: { to: 'delete-scheduled-task', error: 'The disk is full' } });
  await page.getByTestId('task-delete').dblclick();
  await confirmDeletion(page);
  await page.getByRole('dialog').getByText('The disk is full').waitFor();
  await answerDialog(page, 'OK');
  expect(await page.getByTestId('task-delete').innerText()).toBe('Confirm');
  await press(page, 'task-delete');
  await task.waitFor({ state: 'detached' });
  await list.getByTestId('scheduled-tasks-search').waitFor();
  const { machine } = app.platform;
  const left = await machine.call({ scope: machine.id, method: 'list-scheduled-tasks', params: {} });
  expect(JSON.stringify(left)).not.toContain('Morning weather');
});

test('text that is typed while a task is being saved stays in the form', async () => {
  const page = await openHome(app, DESKTOP);
  await press(page, 'open-scheduled-tasks');
  await press(page, 'scheduled-task-frost-warning');
  await press(page, 'task-edit');
  await page.getByTestId('task-name').fill('Warn of ice');
  await app.platform.faults.cause({ answer: { to: 'update-scheduled-task', delayMs: 500 } });
  await press(page, 'task-save');
  await page.getByTestId('task-name').fill('Warn of frost');
  await page.getByTestId('scheduled-task-page').getByText('Warn of ice').waitFor();
  expect(await page.getByTestId('task-name').inputValue()).toBe('Warn of frost');
  await page.getByTestId('task-name').press('Enter');
  await page.getByTestId('scheduled-task-page').getByText('Warn of frost').waitFor();
});

test('what was changed elsewhere stays as it is in the fields that the user leaves alone', async () => {
  const page = await openHome(app, DESKTOP);
  await press(page, 'open-scheduled-tasks');
  await press(page, 'scheduled-task-weekly-report');
  await press(page, 'task-edit');
  await page.getByTestId('task-timezone').fill('Berlin');
  await page.keyboard.press('Enter');
  await page.getByText('Enter a time zone, such as Europe/Berlin.').waitFor();
  expect(await page.locator(':focus').inputValue()).toBe('Berlin');
  expect(await page.getByTestId('task-save').isDisabled()).toBe(true);
  await page.getByTestId('task-timezone').fill('Europe/Berlin');

  const { machine } = app.platform;
  const call = (method: string, params: Record<string, unknown>) =>
    machine.call({ scope: machine.id, method, params: { id: 'weekly-report', ...params } });
  const changes = { reasoning_effort: 'high', task_prompt: 'A long prompt of another window' };
  await call('update-scheduled-task', changes);
  await press(page, 'task-save');
  await page.getByTestId('task-edit').waitFor();
  const stored = await call('get-scheduled-task', {});
  expect(stored).toMatchObject({ task: { ...changes, timezone: 'Europe/Berlin' } });
});

test('on a phone the tab lists them, and going back from one leads to the tab', async () => {
  const page = await openHome(app, PHONE);
  await press(page, 'tab-scheduled');
  await press(page, 'scheduled-tasks-legacy');
  await page.getByText('Look through the tool list', { exact: true }).click();
  await press(page, 'task-edit');
  await press(page, 'schedule-kind-cron');
  await press(page, 'cron-weekly');
  await press(page, 'cron-day-3');
  await press(page, 'task-save');
  await page.getByTestId('task-state').waitFor();
  await press(page, 'scheduled-task-back');
  await page.getByText('Weekly · 09:00').waitFor();
  await page.getByTestId('tab-home').waitFor();

  await press(page, 'scheduled-task-weekly-report');
  await press(page, 'task-run');
  await press(page, 'task-open-run');
  await shown(page, 'chat-list').waitFor();
  await page.goBack();
  await page.getByTestId('scheduled-task-page').waitFor();
  await page.goBack();
  await page.getByTestId('tab-home').waitFor();
  // It would lead nowhere.
  expect(await shown(page, 'page-top-bar-back').count()).toBe(0);
});

test("a new task uses the device's time zone, and the times of other tasks name theirs", async () => {
  const page = await openHome(app, { ...DESKTOP, timezoneId: 'Pacific/Marquesas' });
  await press(page, 'open-scheduled-tasks');
  const rowOf = (name: string) => page.getByTestId(/^scheduled-task-/).filter({ hasText: name });
  await rowOf('Garden report').getByText('Monthly · 07:30 (').waitFor();
  await press(page, 'scheduled-tasks-new');
  await page.getByTestId('new-task-prompt').fill('Feed the fish');
  await page.getByTestId('new-task-cron').fill('0 9 * * *');
  await press(page, 'new-task-create');
  await rowOf('Feed the fish').getByText('Daily · 09:00 · ').waitFor();
});

test('a day that does not exist is not saved', async () => {
  const page = await openHome(app, DESKTOP);
  await page.goto(`${app.platform.url}/settings/scheduled-tasks?task=seed-swap`);
  await press(page, 'task-edit');
  const date = page.getByTestId('schedule-date');
  // This year isn't written out.
  const year = new Date().getFullYear() + 1;
  await date.fill(`${year}-02-31`);
  expect(await page.getByTestId('task-save').isDisabled()).toBe(true);
  await date.fill(`${year}-4-23`);
  await press(page, 'task-save');
  await page.getByText(`Once: Apr 23, ${year}, 10:00`).waitFor();
});

test('the address of a task shows it, and without one the list', async () => {
  const page = await openHome(app, DESKTOP);
  const openTask = (id: string) => page.goto(`${app.platform.url}/settings/scheduled-tasks?task=${id}`);
  await openTask('weekly-report');
  await press(page, 'scheduled-task-back');
  await page.getByTestId('scheduled-task-weekly-report').waitFor();
  await openTask('no-such-task');
  await page.waitForURL((url) => !url.searchParams.has('task'));
  await page.getByTestId('scheduled-task-weekly-report').waitFor();
});

test('a run that asks for a permission is seen beside another persona, and found from its task', async () => {
  const { machine } = app.platform;
  const call = (method: string, params: Record<string, unknown>) =>
    machine.call({ scope: machine.id, method, params });
  const page = await openHome(app, DESKTOP);
  const phone = await openHome(app, PHONE);
  const schedule = { kind: 'cron', expr: '0 3 * * *' };
  const watch = { name: 'Night watch', task_prompt: 'run sleep 60', schedule, session_id: 'clover-main' };
  const { task } = (await call('create-scheduled-task', watch)) as { task: { id: string } };
  await call('run-scheduled-task-now', { id: task.id });

  const waits = page.getByTestId('sidebar-row-clover-main').getByRole('img', { name: 'Waiting' });
  await waits.waitFor();
  await phone.getByText('Your permission is needed').waitFor();
  await phone.getByRole('button', { name: 'Choose' }).click();
  await phone.getByTestId('permission-request').waitFor();

  await press(page, 'sidebar-row-clover-main');
  // A notice may lie over it.
  await page.getByRole('button', { name: '1 waiting for your decision' }).press('Enter');
  await page.getByTestId('requests-elsewhere').getByText('Night watch').click();
  await page.getByTestId('permission-request').waitFor();
  await press(page, 'open-scheduled-tasks');
  await page.getByTestId('screen-scheduled-tasks').getByText('Night watch').click();
  await press(page, 'task-open-run');
  await answerRequest(
    page.getByTestId('permission-request').getByRole('button', { name: 'Yes', exact: true }),
  );
  await waits.waitFor({ state: 'detached' });
});

test('the form opens at the chosen model, however far down it is in the list', async () => {
  const page = await openHome(app, DESKTOP);
  await press(page, 'open-scheduled-tasks');
  await page.getByTestId('screen-scheduled-tasks').getByText('Warn of frost').click();
  await press(page, 'task-edit');
  const models = page.getByTestId('task-models');
  await models.getByRole('radio').last().click();
  await press(page, 'task-save');
  await press(page, 'task-edit');
  await models.getByRole('radio', { checked: true }).waitFor();
  await expect.poll(() => models.evaluate((list) => list.scrollTop)).toBeGreaterThan(0);
});

// The last one, since it leaves neither tasks nor an answer from the machine.
test('a task that is being written stays open when an empty list is reloaded', async () => {
  const { machine, faults } = app.platform;
  const call = (method: string, params: Record<string, unknown>) =>
    machine.call({ scope: machine.id, method, params });
  const listed = JSON.stringify(await call('list-scheduled-tasks', {}));
  for (const [, id] of listed.matchAll(/"id":"([^"]+)"/g)) await call('delete-scheduled-task', { id });
  const page = await openHome(app, DESKTOP);
  await press(page, 'open-scheduled-tasks');
  await press(page, 'scheduled-tasks-new');
  await page.getByTestId('new-task-prompt').fill('Count the beans');
  await faults.cause({ answer: { to: 'list-scheduled-tasks', times: 10_000, error: 'The disk is full' } });
  await faults.cause({ drop: 'network' });
  await page.getByTestId('load-error').waitFor();
  expect(await page.getByTestId('new-task-prompt').inputValue()).toBe('Count the beans');
});
