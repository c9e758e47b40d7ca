/** Writing a message: typing, pasting and input methods. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, distanceFromTail, openHome, send } from './support/chatList';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app?.close());

const field = (page: Page) => page.getByTestId('chat-composer');
const hasFocus = (page: Page) => field(page).evaluate((element) => element === document.activeElement);
const heightOf = async (page: Page) => (await field(page).boundingBox())?.height ?? 0;

test('Enter accepts a Chinese word, and only the next one sends the message', async () => {
  const page = await openHome(app);
  const input = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await field(page).focus();
  await compose('ni hao');
  // The input method handles the key itself, so the browser inserts nothing.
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
  await page.keyboard.type('essay 60000\nplease');
  expect(await field(page).inputValue()).toBe('essay 60000\nplease');
  await page.getByTestId('chat-send').dblclick();
  // The second click neither sends again nor stops the agent, whose button has replaced the first one.
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  expect(await chatList(page).getByText('essay 60000').count()).toBe(1);
  expect(await hasFocus(page)).toBe(true);
  // Sooner, the tap would count as one of those clicks.
  await page.waitForTimeout(600);
  await page.getByTestId('chat-abort').tap();
  await page.getByTestId('chat-send').waitFor();
});

test("in a phone's browser the composer rises above the keyboard, and the transcript with it", async () => {
  const page = await openHome(app, PHONE_BROWSER);
  const composerBottom = async () => {
    const box = await page.getByTestId('composer-bottom-bar').boundingBox();
    return box ? box.y + box.height : 0;
  };
  const before = await composerBottom();
  const showKeyboard = (keyboardHeight: number) =>
    page.evaluate((height) => {
      const { visualViewport, innerHeight } = window;
      if (!visualViewport) return;
      Object.defineProperty(visualViewport, 'height', { configurable: true, value: innerHeight - height });
      visualViewport.dispatchEvent(new Event('resize'));
    }, keyboardHeight);
  await showKeyboard(300);
  await expect.poll(composerBottom).toBeLessThan((PHONE_BROWSER.viewport?.height ?? 0) - 300);
  await showKeyboard(0);
  await expect.poll(composerBottom).toBe(before);
});

test('the plus menu works with the keyboard, and by touch without taking the focus from the text', async () => {
  const desktop = await openHome(app);
  const menu = desktop.getByRole('menu');
  const chooserOnDesktop = desktop.waitForEvent('filechooser');
  await field(desktop).press('Tab');
  await desktop.keyboard.press('Enter');
  await menu.waitFor();
  await desktop.keyboard.press('Escape');
  await menu.waitFor({ state: 'detached' });
  await desktop.keyboard.type('with files');
  await desktop.keyboard.press('Tab');
  await desktop.keyboard.press('Enter');
  await menu.waitFor();
  await desktop.keyboard.press('ArrowRight');
  await desktop.keyboard.press('Enter');
  const chooser = await chooserOnDesktop;
  await chooser.setFiles({ name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Sow in May.') });
  await desktop.getByText('notes.txt').waitFor();
  expect(await field(desktop).inputValue()).toBe('with files');
  // In other conversations this changes the permission mode, which isn't shown in a chat with a persona.
  await field(desktop).press('Shift+Tab');
  expect(await hasFocus(desktop)).toBe(false);

  const phone = await openHome(app, PHONE_BROWSER);
  const chooserOnPhone = phone.waitForEvent('filechooser');
  const plus = phone.getByTestId('composer-plus-button');
  // Two taps that follow faster are a double tap, whose second presses nothing new.
  const betweenTaps = () => phone.waitForTimeout(600);
  await field(phone).tap();
  await plus.tap();
  await phone.getByTestId('composer-plus-menu-item-image').waitFor();
  // The button lies under the menu's backdrop, so the tap only closes the menu.
  await betweenTaps();
  await phone.touchscreen.tap(...middleOf(await plus.boundingBox()));
  await phone.getByRole('menu').waitFor({ state: 'detached' });
  await betweenTaps();
  await plus.tap();
  await phone.getByTestId('composer-plus-menu-item-image').tap();
  await chooserOnPhone;
  expect(await hasFocus(phone)).toBe(true);
});

function middleOf(box: { x: number; y: number; width: number; height: number } | null): [number, number] {
  return box ? [box.x + box.width / 2, box.y + box.height / 2] : expect.fail('it is not on screen');
}

test('clearing the message keeps a conversation scrolled to its end', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'markdown, fast');
  await chatList(page).getByText('That was the end of the page.').waitFor();
  await expect.poll(() => distanceFromTail(page)).toBeLessThan(1);
  await field(page).press('a');
  await expect(page.getByTestId('chat-send').isEnabled()).resolves.toBe(true);
  await field(page).press('Backspace');
  await page.evaluate(() => new Promise((seen) => requestAnimationFrame(() => setTimeout(seen))));
  expect(await distanceFromTail(page)).toBeLessThan(1);
});
