/** Nothing is approved, answered or deleted by a press that was meant for something else. */
import type { Locator } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openHome, send } from './support/chatList';
import { shown, untilSeen } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const centreOf = async (button: Locator) => {
  const { x = 0, y = 0, width = 0, height = 0 } = (await button.boundingBox()) ?? {};
  return [x + width / 2, y + height / 2] as const;
};

test('whoever goes on clicking allows nothing that appears there', async () => {
  const page = await openHome(app);
  await send(page, 'run ls');
  const allow = shown(page, 'permission-allow');
  const [x, y] = await centreOf(allow);
  await allow.click();
  await allow.waitFor({ state: 'detached' });
  await send(page, 'run ls');
  for (let click = 0; click < 20; click++) {
    await page.mouse.click(x, y);
    await page.waitForTimeout(200);
  }
  expect(await allow.count()).toBe(1);
  await allow.click();
  await allow.waitFor({ state: 'detached' });
});

test('the second press on "Delete" does not answer the question that follows', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/settings/account`);
  await page.getByText('Delete account').first().click();
  const button = page.getByRole('dialog').getByRole('button').last();
  await untilSeen(page);
  const [x, y] = await centreOf(button);
  await page.mouse.click(x, y);
  await page.waitForTimeout(600);
  await page.mouse.click(x, y);
  await page.waitForTimeout(1000);
  await page.getByRole('dialog').getByText('Are you absolutely sure?').waitFor();
});

test('a double click on "Cancel" does not run the task whose form it closes', async () => {
  const page = await openHome(app);
  await shown(page, 'open-scheduled-tasks').click();
  await shown(page, 'screen-scheduled-tasks').getByText('Garden report').click();
  await shown(page, 'task-edit').click();
  await shown(page, 'scheduled-task-page').getByRole('button', { name: 'Cancel' }).dblclick({ delay: 50 });
  const run = shown(page, 'task-run');
  expect(await run.innerText()).toBe('Run now');
  await untilSeen(page);
  await shown(page, 'scheduled-task-page').getByText('Total runs0').waitFor();
});

test('a double click on a source does not hand its messages to another agent', async () => {
  const page = await openHome(app);
  const openSource = async () => {
    await shown(page, 'rail-inbox').click();
    await shown(page, 'connector-instance:garden-chat').click();
  };
  await openSource();
  const offer = shown(page, /^inbox-source-mount-wobba-/).filter({ hasText: /^Pip$/ });
  const [x, y] = await centreOf(offer);
  await page.goBack();
  await openSource();
  await offer.waitFor();
  await page.mouse.click(x, y);
  await untilSeen(page);
  await offer.waitFor();
  await page.mouse.click(x, y);
  await offer.waitFor({ state: 'detached' });
});
