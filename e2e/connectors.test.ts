/** Message sources: they are connected with an agent's help, mounted, changed and deleted. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';
import { answerDialog, shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const openHub = (page: Page) => shown(page, 'rail-inbox').click();

/** Sends the prompt that the hub has written for the agent. */
async function sendDraft(page: Page, words: string): Promise<void> {
  await expect.poll(() => shown(page, 'chat-composer').inputValue()).toContain(words);
  await shown(page, 'chat-send').click();
}

test('a source is found, connected with an agent, and delivers to the persona that the user chose', async () => {
  const page = await openHome(app);
  await openHub(page);
  await shown(page, 'connectors-search').fill('notice');
  await shown(page, 'connector-action-static:neighbours-board').click();
  await expect.poll(() => shown(page, 'chat-composer').inputValue()).toContain('neighbours');
  await shown(page, 'chat-composer').clear();
  await openHub(page);
  await shown(page, 'connectors-search').fill('doorbell');
  await shown(page, 'connector-action-template:connectors:doorbell').click();
  await sendDraft(page, '--template doorbell');
  await chatList(page).getByText('A new persona', { exact: true }).last().click();
  await chatList(page).getByText('now delivers to a new persona').waitFor();

  await shown(page, 'chat-composer').fill('an incoming message');
  await shown(page, 'chat-send').click();
  await chatList(page).getByText('has arrived in “My doorbell”').waitFor();
  await page.getByText('My doorbell', { exact: true }).first().click();
  await chatList(page).getByText('Received via connector · My doorbell').waitFor();

  await openHub(page);
  await shown(page, 'connectors-connected').getByText('My doorbell', { exact: true }).waitFor();
});

test('a connector is paused, resumed, renamed and deleted, and an agent looks after its bot', async () => {
  const page = await openHome(app);
  const press = (testId: string) => shown(page, testId).click();
  const answer = (button: string) => answerDialog(page, button);
  await openHub(page);
  await press('connector-instance:garden-chat');
  await press('inbox-source-disconnect-garden-chat');
  await answer('Disconnect');
  await shown(page, 'inbox-source-resume-garden-chat').waitFor();
  await page.goBack();
  await press('connector-action-instance:garden-chat');
  // The status text that replaces a row's button belongs to the row, and opens it when pressed.
  await shown(page, 'connector-instance:garden-chat').getByText('Connected').click({ force: true });
  await shown(page, 'inbox-source-detail-garden-chat').waitFor();
  await openHub(page);
  await press('connector-instance:garden-chat');
  await press('inbox-source-rename-garden-chat');
  await page.getByRole('dialog').getByRole('textbox').fill('Shed talk');
  await answer('Rename');
  await page.getByTestId('inbox-source-detail-garden-chat').getByText('Shed talk').waitFor();

  await press('inbox-source-delete-garden-chat');
  await answer('Delete connector profile');
  await answer('Ask the agent');
  await sendDraft(page, 'former connector ID: garden-chat');
  await chatList(page).getByText('still exists').waitFor();
  await openHub(page);
  await shown(page, 'connectors-connected').waitFor();
  expect(await shown(page, 'connector-instance:garden-chat').count()).toBe(0);
});

test('an account is authorized on its machine before the agent connects it', async () => {
  const page = await openHome(app);
  await openHub(page);
  await shown(page, 'connector-action-template:mail-accounts:email').click();
  await page.getByTestId('connector-auth-host').click();
  await page.getByTestId('connector-auth-state').getByText('Authorized', { exact: true }).waitFor();
  await page.getByTestId('connector-auth-agent').click();
  await expect.poll(() => shown(page, 'chat-composer').inputValue()).toContain('--template email');
});

test('the message sources have a page of their own, which links lead to', async () => {
  const page = await openHome(app);
  const press = (testId: string) => shown(page, testId).click();
  const answer = (button: string) => answerDialog(page, button);
  await page.goto(`${app.platform.url}/inbox/sources`);
  await press('sources-tab-available');
  await shown(page, 'source-offer-neighbours-board').getByText('Not signed in').waitFor();
  await shown(page, 'sources-search').fill('notice');
  await press('source-connect-neighbours-board');
  await sendDraft(page, 'connect the neighbours');
  await chatList(page).getByText('A new persona', { exact: true }).last().click();
  await chatList(page).getByText('now delivers to a new persona').waitFor();

  // The page would show again what the app has read within the last two seconds.
  await page.waitForTimeout(2000);
  await chatList(page).getByText('all message sources').click();
  await shown(page, 'source-neighbours-board').getByText('Listening').waitFor();

  await press('source-garden-chat');
  await press('inbox-source-group-toggle-garden-chat');
  await answer('All messages');
  await shown(page, 'inbox-source-group-toggle-garden-chat').getByText('All messages').waitFor();
  await press('inbox-source-rename-garden-chat');
  await page.getByRole('dialog').getByRole('textbox').fill('Shed talk');
  await answer('Rename');
  await shown(page, 'inbox-source-detail-garden-chat').getByText('Shed talk').waitFor();
  await press('inbox-source-disconnect-garden-chat');
  await answer('Disconnect');
  await shown(page, 'inbox-source-resume-garden-chat').waitFor();

  await press('inbox-source-detail-back');
  await shown(page, 'source-garden-chat').getByText('Shed talk').waitFor();
  await press('source-action-garden-chat');
  await shown(page, 'source-garden-chat').getByText('Listening').waitFor();

  await press('source-garden-chat');
  await press('inbox-source-delete-garden-chat');
  await answer('Delete connector profile');
  await answer('Cancel');
  await shown(page, 'source-neighbours-board').waitFor();
  await expect.poll(() => shown(page, 'source-garden-chat').count()).toBe(0);
});

test.each([
  ['/inbox', 'connector-instance:garden-chat'],
  ['/inbox?tab=sources', 'source-garden-chat'],
])('at %s, a connector belongs to the computer from whose list it was opened', async (path, row) => {
  const laptop = await app.platform.switchLaptop(true);
  // Both have a connector with this id, but only the laptop's is paused.
  const params = { source: 'garden-chat' };
  await laptop.call({ scope: laptop.id, method: 'inbox-disconnect-source', params });
  const ofFirst = 'inbox-source-disconnect-garden-chat';
  const ofLaptop = 'inbox-source-resume-garden-chat';
  const isOffline = (machineOffline: boolean) => app.platform.faults.cause({ machineOffline });
  const page = await openHome(app);
  const press = (testId: string) => shown(page, testId).click();

  await page.goto(app.platform.url + path);
  await shown(page, row).waitFor();
  await isOffline(true);
  await shown(page, 'machine-selector').getByText('offline').waitFor();
  await press(row);
  await shown(page, ofFirst).waitFor();
  await page.reload();
  await shown(page, ofFirst).or(shown(page, 'load-error')).first().waitFor();

  // The list now shows the laptop's connectors, since the chosen computer is offline.
  await page.goto(app.platform.url + path);
  await press(row);
  await shown(page, ofLaptop).waitFor();
  await isOffline(false);
  await shown(page, 'machine-selector').getByText('online').waitFor();
  await shown(page, 'page-machine').getByText('Computer: travel-laptop').waitFor();
  await press('inbox-source-delete-garden-chat');
  await page.getByRole('dialog').getByText('Computer: travel-laptop').waitFor();
  await answerDialog(page, 'Cancel');

  const { id } = app.platform.machine;
  await press('machine-selector');
  await press(`machine-${id}`);
  await press('connector-instance:garden-chat');
  await shown(page, ofFirst).waitFor();
  await press('rail-inbox');
  await press('connector-action-mcp:weather');
  await page.waitForURL(`**/settings/mcp?machineId=${id}`);
});
