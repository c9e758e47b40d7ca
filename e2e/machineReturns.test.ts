/** Pages that were opened while a computer was off show its data soon after it is back, without a reload. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { openChat, send } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

/** How soon after the computer's return the pages must be up to date. */
const SOON_MS = 15_000;
const FAILURE = "Can't reach that computer right now";

/**
 * How to open each page, its text while the computer is off, and its text once the computer is back. An address starts the
 * app anew, so that it knows nothing from before.
 */
const PLACES = [
  ['detail-tab-overview', 'Computer offline', 'Connected'],
  ['detail-tab-schedule', 'Computer offline', 'Warn of frost'],
  ['detail-tab-products', FAILURE, 'This conversation has produced no files yet.'],
  ['detail-tab-memory', FAILURE, 'Merged 31 notes into 25 pages.'],
  ['open-skills', FAILURE, 'Asks the gardens around for seeds and tools.'],
  ['rail-inbox', FAILURE, 'Garden chat'],
  ['open-ideas', FAILURE, 'Swap the spare beans for other seeds'],
  [
    '/session/clover-main/details?section=settings',
    'Could not load the models of this computer.',
    'This model uses your own key.',
  ],
] as const;

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

const switchMachine = (isOn: boolean) => app.platform.faults.cause({ machineOffline: !isOn });
const text = (page: Page, words: string) => page.getByText(words).filter({ visible: true }).first();
const soon = (page: Page, words: string) => text(page, words).waitFor({ timeout: SOON_MS });

test('every page that was opened while a computer was off updates itself once the computer is back', async () => {
  const page = await openChat(app, 'long-conversation', { viewport: { width: 1440, height: 900 } });
  const conversation = shown(page, 'conversation-long-conversation');
  const field = conversation.getByTestId('chat-composer');
  const details = page.getByTestId('conversation-details');

  // After a reload, the page has no data from before.
  await switchMachine(false);
  await page.reload();
  await text(page, 'Remote · offline').waitFor();
  await field.fill('/');
  await shown(page, 'slash-command-menu').waitFor();
  await switchMachine(true);
  await soon(page, 'Looks for mistakes before it looks for style');
  await field.fill('');
  await conversation.getByTestId('composer-plus-button').click();
  await soon(page, '2 available');
  await page.keyboard.press('Escape');
  // This computer has no plugin with such a page.
  expect(await page.getByRole('button', { name: 'Memory', exact: true }).count()).toBe(0);

  await switchMachine(false);
  await clickInSidebar(page, 'clover-main');
  await shown(page, 'glass-header-profile').click();
  await details.getByText('Computer offline').waitFor();
  await switchMachine(true);
  await details.getByText('Paint the fence').waitFor({ timeout: SOON_MS });
  // A previous part of the conversation, which no list contains.
  await soon(page, 'Which beds rest over the winter?');

  for (const [way, whileOff, afterwards] of PLACES) {
    await switchMachine(false);
    if (way.startsWith('/')) await page.goto(app.platform.url + way);
    else await page.getByTestId(way).click();
    await text(page, whileOff).waitFor();
    await switchMachine(true);
    await soon(page, afterwards);
    const left = () => page.getByText(whileOff).filter({ visible: true }).count();
    await expect.poll(left, { timeout: SOON_MS }).toBe(0);
  }
}, 180_000);

test("a desktop window without an account goes on after its computer's host has restarted", async () => {
  const page = await app.open(DESKTOP, '/desktop');
  await clickInSidebar(page, 'clover-main');
  await send(page, 'run git status');
  const request = page.getByRole('group', { name: /^Your permission is needed/ }).filter({ visible: true });
  await request.waitFor();
  await app.platform.restart();
  await expect.poll(() => request.count(), { timeout: SOON_MS }).toBe(0);
  await expect.poll(() => shown(page, 'chat-abort').count()).toBe(0);
});
