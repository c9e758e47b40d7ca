/** What is opened while a computer is off is right soon after it is back, and nobody asks for it again. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openChat } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

/** How soon after the computer is back. */
const SOON_MS = 15_000;
const FAILURE = "Can't reach that computer right now";

/** What leads there, what it shows while the computer is off, and what once it is back. */
const PLACES = [
  ['detail-tab-overview', 'Computer offline', 'Connected'],
  ['detail-tab-schedule', 'Computer offline', 'Warn of frost'],
  ['detail-tab-products', FAILURE, 'This conversation has produced no files yet.'],
  ['detail-tab-memory', FAILURE, 'Merged 31 notes into 25 pages.'],
  ['detail-tab-settings', 'Could not load the models of this computer.', 'This model uses your own key.'],
  ['open-skills', FAILURE, 'Asks the gardens around for seeds and tools.'],
  ['rail-inbox', FAILURE, 'Garden chat'],
  ['open-ideas', FAILURE, 'Swap the spare beans for other seeds'],
] as const;

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

const switchMachine = (isOn: boolean) => app.platform.faults.cause({ machineOffline: !isOn });
const text = (page: Page, words: string) => page.getByText(words).filter({ visible: true }).first();
const soon = (page: Page, words: string) => text(page, words).waitFor({ timeout: SOON_MS });

test('whatever was opened while a computer was off is right by itself once it is back', async () => {
  const page = await openChat(app, 'long-conversation', { viewport: { width: 1440, height: 900 } });
  const conversation = shown(page, 'conversation-long-conversation');
  const field = conversation.getByTestId('chat-composer');
  const details = page.getByTestId('conversation-details');

  // A page that is loaded anew knows nothing of the computer from before.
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
  // No plugin of this computer has a page for it.
  expect(await page.getByRole('button', { name: 'Memory', exact: true }).count()).toBe(0);

  await switchMachine(false);
  await clickInSidebar(page, 'clover-main');
  await shown(page, 'glass-header-profile').click();
  await details.getByText('Computer offline').waitFor();
  await switchMachine(true);
  await details.getByText('Paint the fence').waitFor({ timeout: SOON_MS });
  // An earlier part of the conversation, which no list names.
  await soon(page, 'Which beds rest over the winter?');

  for (const [way, whileOff, afterwards] of PLACES) {
    await switchMachine(false);
    await page.getByTestId(way).click();
    await text(page, whileOff).waitFor();
    await switchMachine(true);
    await soon(page, afterwards);
    const left = () => page.getByText(whileOff).filter({ visible: true }).count();
    await expect.poll(left, { timeout: SOON_MS }).toBe(0);
  }
}, 180_000);
