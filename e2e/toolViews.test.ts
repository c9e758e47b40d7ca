import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { answerRequest } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

/** Expands the steps of the last answer, and the first of their cards. */
async function openSteps(page: Page) {
  await chatList(page).getByTestId('tool-step-trail').last().click();
  const card = chatList(page).getByTestId('tool-view').first();
  await card.getByRole('button', { expanded: false }).first().click();
  return card;
}

test('the user can answer the question of a running command', async () => {
  const page = await openHome(app);
  await send(page, 'run printf "Your name? "; read name; printf "\\033[32mHello $name\\033[0m"');
  await answerRequest(page.getByTestId('permission-allow'));
  const card = await openSteps(page);
  await card.getByText('Your name?', { exact: true }).waitFor();
  await card.getByTestId('stdin-input').fill('Ada');
  await page.keyboard.press('Enter');
  await card.getByTestId('stdin-input').waitFor({ state: 'detached' });
  await card.getByRole('button', { name: 'Show output (1 line)' }).click();
  await card.getByText('Your name? Hello Ada', { exact: true }).waitFor();
});

test('a thread can be opened from the line about its start, which its report later replaces', async () => {
  const page = await openHome(app);
  await send(page, 'dispatch ask me something');
  const line = chatList(page).getByTestId(/^thread-line-/);
  await line.getByText('Plan the spring beds · Waiting').click();
  await chatList(page).getByText('ask me something', { exact: true }).waitFor();

  await page.getByTestId('chat-abort').filter({ visible: true }).click();
  await page.getByTestId('wobba-sidebar').getByText('Wobba', { exact: true }).click();
  await chatList(page)
    .getByTestId(/^thread-report-line-/)
    .waitFor();
  expect(await line.count()).toBe(0);
});

test('the steps of a sub-agent can still be read when it has finished', async () => {
  const page = await openHome(app);
  await send(page, 'delegate something');
  await chatList(page).getByText('My helper says').waitFor();
  const card = await openSteps(page);
  await card.getByText('The south bed has been dry since Tuesday.').waitFor();
});
