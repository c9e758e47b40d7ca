/** A conversation below its header: its beginning, errors while it loads, and conversations that are read-only. */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

test('the composer moves down with the first message and keeps the focus, and the agent suggests what to ask next', async () => {
  const page = await openHome(app, PHONE);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const conversation = page.getByTestId('conversation-empty-conversation');
  const field = conversation.getByTestId('chat-composer');
  await conversation.getByTestId('empty-conversation').waitFor();
  const start = await field.boundingBox();
  await field.fill('hello');
  await conversation.getByTestId('chat-send').click();
  await conversation.getByTestId('chat-list').getByText('hello').first().waitFor();
  expect((await field.boundingBox())?.y).toBeGreaterThan((start?.y ?? 0) + 100);
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true);

  const suggestion = conversation.getByTestId('prompt-suggestion').first();
  const words = await suggestion.innerText();
  await field.fill('and quickly');
  await suggestion.click();
  expect(await field.inputValue()).toBe(`${words}\n\nand quickly`);
  await conversation.getByTestId('chat-send').click();
  await suggestion.waitFor({ state: 'detached' });
});

test('a new thread beside the personas begins with suggestions', async () => {
  const page = await openHome(app, DESKTOP);
  await page.getByTestId('new-conversation').click();
  await page.getByRole('dialog').getByText('Chat and work with').click();
  await page.getByTestId('starter-mail-triage').waitFor();
});

test("a thread begun beside a persona's threads belongs to that persona, to which archiving it leads back", async () => {
  const page = await openHome(app, DESKTOP);
  await clickInSidebar(page, 'clover-main');
  await page.getByTestId('conversation-clover-main').waitFor();
  await page.getByTestId('new-conversation').click();
  const thread = page.getByTestId(/^sidebar-row-/).filter({ hasText: 'New Chat' });
  await thread.waitFor();
  expect(new URL(page.url()).pathname).toBe('/wobba/clover');
  await thread.click({ button: 'right' });
  await page.getByTestId('context-menu-archive').click();
  await page.getByTestId('conversation-clover-main').waitFor();
});

test('an empty thread is used again, unless the user has begun to write in it', async () => {
  const page = await openHome(app, DESKTOP);
  const thread = page.getByTestId(/^conversation-/).filter({ has: page.getByTestId('empty-conversation') });
  const openNew = async () => {
    await clickInSidebar(page, 'clover-main');
    await page.getByTestId('conversation-clover-main').waitFor();
    await page.getByTestId('new-conversation').click();
    await thread.waitFor();
    return thread.getAttribute('data-testid');
  };
  const first = await openNew();
  await page.reload();
  expect(await openNew()).toBe(first);
  await thread.getByTestId('chat-composer').fill('Dear');
  expect(await openNew()).not.toBe(first);
});

test('a conversation that cannot be loaded says so, above its messages or in their place', async () => {
  const page = await openHome(app);
  // The messages are stored on the device once the page is idle.
  const idle = () => page.evaluate(() => new Promise((done) => requestIdleCallback(done)));
  for (let task = 0; task < 5; task++) await idle();
  const failing = { to: 'get-session-messages', error: 'The disk is full', times: 100 };
  await app.platform.faults.cause({ answer: failing });
  await page.reload();
  const banner = page.getByTestId('relay-error').filter({ visible: true });
  await banner.waitFor();
  await app.platform.faults.clear();
  await banner.getByText('Retry').click();
  await banner.waitFor({ state: 'detached' });

  await app.platform.faults.cause({ answer: failing });
  await clickInSidebar(page, 'clover-main');
  await clickInSidebar(page, 'clover-watering');
  const reload = page.getByRole('button', { name: 'Reload' }).filter({ visible: true });
  await reload.waitFor();
  await app.platform.faults.clear();
  await reload.click();
  await chatList(page).getByText('36 litres').waitFor();
});

test("an old version of the software is reported once, and a call's conversation is read-only", async () => {
  const page = await openHome(app);
  await send(page, 'pretend to be outdated');
  const notice = page.getByTestId('cli-update-notice').filter({ visible: true });
  await notice.click();
  await notice.waitFor({ state: 'detached' });
  await page.reload();
  await send(page, 'show a phone call');
  await chatList(page).getByText('Thank you for the call').waitFor();
  expect(await notice.count()).toBe(0);

  await chatList(page).getByTestId('call-record').click();
  await page.getByTestId('call-session-record').getByText('The south bed rests this year').waitFor();
  expect(await page.getByTestId('chat-composer').filter({ visible: true }).count()).toBe(0);
  await page.getByRole('link', { name: 'Back to Wobba' }).click();
  await chatList(page).getByText('Thank you for the call').waitFor();
});
