/** The suggestions for the word at the cursor: files after "@", and commands after a "/" at the start. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { openChat, openHome } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
// A fresh app for each test, since they send messages and one of them writes a file, which would
// change the suggestions of the others.
beforeEach(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterEach(() => app?.close());

const field = (page: Page) => shown(page, 'chat-composer');
const files = (page: Page) => shown(page, 'composer-suggestions');
const commands = (page: Page) => shown(page, 'slash-command-menu');

test('a file is chosen by keyboard or pointer, and the next Enter sends', async () => {
  const page = await openHome(app);
  await field(page).focus();
  // Typed key by key at the focus, because the suggestions follow the word at the cursor.
  await page.keyboard.type('compare @beds');
  await files(page).getByText('src/beds.ts').waitFor();
  await page.keyboard.press('Enter');
  expect(await field(page).inputValue()).toBe('compare @src/beds.ts ');

  await page.keyboard.type('with @src');
  await files(page).getByText('src/water.ts').click();
  // Goes to whatever has the focus, so it also shows that the click on a suggestion has left the
  // cursor in the field.
  await page.keyboard.type('now');
  expect(await field(page).inputValue()).toBe('compare @src/beds.ts with @src/water.ts now');
  await page.keyboard.press('Enter');
  await shown(page, 'chat-list').getByText('with @src/water.ts now').waitFor();
  expect(await field(page).inputValue()).toBe('');
});

test('a file shows the hidden characters of its name, and is inserted with them', async () => {
  const path = 'src/plan\u202egpj.sh';
  const params = { path, content: btoa('echo') };
  await app.platform.machine.call({ scope: 'welcome', method: 'writeFile', params });
  const page = await openHome(app);
  await field(page).focus();
  await page.keyboard.type('@plan');
  // In the list, a visible replacement character stands in the place of the hidden one, so the
  // letters keep their real order.
  await files(page).getByText('src/plan\ufffdgpj.sh').click();
  // The message needs the exact path, hidden character included, or it would name a file that
  // doesn't exist.
  expect(await field(page).inputValue()).toBe(`@${path} `);
});

test('text after a chosen folder gets no suggestions', async () => {
  const page = await openHome(app);
  await field(page).focus();
  await page.keyboard.type('@src');
  await files(page).getByText('FOLDER').waitFor();
  await page.keyboard.press('Tab');
  // A separate word, although it would also match a file in that folder.
  await page.keyboard.type('beds');
  expect(await files(page).count()).toBe(0);
  // With no suggestions open, Enter sends at once. The sent text shows the space that came with
  // the folder.
  await page.keyboard.press('Enter');
  await shown(page, 'chat-list').getByText('@src/ beds').waitFor();
});

test('commands open at the start only; Escape closes them until the word changes', async () => {
  const page = await openChat(app, 'long-conversation');
  await field(page).focus();
  await page.keyboard.type('is it in /');
  expect(await commands(page).count()).toBe(0);

  await field(page).fill('');
  await page.keyboard.type('/hai');
  await commands(page).getByText('Haiku').waitFor();
  await page.keyboard.press('Escape');
  // Hidden, but not forgotten: the word stays in the field, and the next letter turns "/hai" into
  // "/haik", which opens the menu again.
  await commands(page).waitFor({ state: 'hidden' });
  expect(await field(page).inputValue()).toBe('/hai');
  await page.keyboard.type('k');
  await commands(page).waitFor();
  await page.keyboard.press('Enter');
  await page.getByTestId('active-skill-haiku').waitFor();
  // A chosen skill moves out of the text and is shown as active beside it, so nothing of "/haik"
  // may be left.
  expect(await field(page).inputValue()).toBe('');

  // After a dialog, the focus returns to the field, which still shows its suggestions.
  await shown(page, 'agent-input-model-button').click();
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  // No click into the field comes first: the letters arrive there only if closing the dialog has
  // given the focus back.
  await page.keyboard.type('/mo');
  await commands(page).getByText('/model').waitFor();
});
