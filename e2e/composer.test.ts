/** Writing: what a person types, pastes and composes, and what the composer makes of it. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, openHome } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const field = (page: Page) => page.getByTestId('chat-composer');
const heightOf = async (page: Page) => (await field(page).boundingBox())?.height ?? 0;

test('Enter accepts a Chinese word, and only the next one sends the message', async () => {
  const page = await openHome(app);
  const input = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await field(page).focus();
  await compose('ni hao');
  // The input method takes the key for itself, so the browser inserts nothing.
  await input.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 13 });
  await input.send('Input.insertText', { text: '你好' });
  expect(await field(page).inputValue()).toBe('你好');
  await page.keyboard.press('Enter');
  await chatList(page).getByText('你好', { exact: true }).waitFor();
  expect(await field(page).inputValue()).toBe('');
});

test('the field grows with its text up to whole lines, and shrinks again', async () => {
  const page = await openHome(app);
  const [bar, empty] = [page.getByTestId('composer-bottom-bar'), await heightOf(page)];
  const barTop = async () => (await bar.boundingBox())?.y;
  const before = await barTop();
  await field(page).focus();
  await page.keyboard.insertText('one');
  expect(await heightOf(page)).toBe(empty);
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.insertText('two');
  const line = (await heightOf(page)) - empty;
  expect(line).toBeGreaterThan(20);
  await page.keyboard.insertText('\nthree\nfour\nfive\nsix');
  expect(await heightOf(page)).toBe(empty + 3 * line);
  expect(await barTop()).toBe(before);
  await field(page).press('Enter');
  await expect.poll(() => heightOf(page)).toBe(empty);
  await chatList(page).getByText('six').waitFor();
});

test('on a phone Enter breaks the line, and the button sends once however often it is pressed', async () => {
  const page = await openHome(app, PHONE_BROWSER);
  await field(page).tap();
  await page.keyboard.type('essay 1500\nplease');
  expect(await field(page).inputValue()).toBe('essay 1500\nplease');
  await page.getByTestId('chat-send').dblclick();
  // The second press neither sends again nor stops the agent, whose button has taken the place of the first.
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  expect(await chatList(page).getByText('essay 1500').count()).toBe(1);
  expect(await field(page).evaluate((element) => element === document.activeElement)).toBe(true);
  await page.getByTestId('chat-abort').tap();
  await page.getByTestId('chat-send').waitFor();
});
