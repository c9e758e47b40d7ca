/*
 * Exercises what can be done with a single message or its pictures: replying, copying, selecting
 * by long press, and reaching the buttons below it by mouse or touch. The tests send a message or
 * take one that is already in the list, find its bubble by side and text, and then act on it as a
 * certain device would. Long presses go through the browser's debugging protocol, since a finger
 * has to stay down while the page is examined. Many steps depend on a settled list, so the tests
 * wait for the answer before they measure positions.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp();
});
afterEach(() => app.close());

/**
 * The search stays within the chat list, because the same words can also stand elsewhere on the
 * page. The text matches as a part, so a few words of a long message will do.
 */
const bubble = (page: Page, side: 'user' | 'agent', hasText: string) =>
  chatList(page).getByTestId(`${side}-bubble`).filter({ hasText });

/**
 * Gives the width of the loaded file, not the one on the screen. It is 0 until the picture has
 * loaded, so callers poll it.
 */
const shownWidth = (within: Locator) =>
  within.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth);

/**
 * Playwright's own touchscreen can tap but not hold. Here the caller sends the start, the moves
 * and the end one by one and may wait in between. The points are those still on the screen, so
 * touchEnd is called with none.
 */
async function finger(page: Page) {
  const screen = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints });
}

test('a message is answered from its menu, by the keyboard', async () => {
  const page = await openHome(app);
  await send(page, 'paint a picture');
  await chatList(page).getByTestId('chat-image').waitFor();
  await bubble(page, 'user', 'paint a picture').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Reply' }).waitFor();
  // Puts the keyboard on the first entry, which is Reply, so the menu has to be open by then.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByTestId('reply-capsule').waitFor();

  await send(page, 'thank you');
  const quote = bubble(page, 'user', 'thank you').getByTestId('reply-quote');
  expect(await quote.innerText()).toBe('paint a picture');
});

test("the pictures in a machine's files come as thumbnails, and whole when opened", async () => {
  const page = await openHome(app);
  await send(page, 'make an album');
  await bubble(page, 'agent', 'from morning to evening').waitFor();
  const thumbnails = page.getByTestId('tool-image-strip').getByTestId('chat-image');
  // The visible pictures and the next ones load in any order.
  await thumbnails.nth(6).waitFor();
  const thumbnail = thumbnails.first();
  // The strip loads a reduced file, 360 pixels wide, and the preview below loads the whole one
  // with 480. The two widths tell which of them was fetched.
  await expect.poll(() => shownWidth(thumbnail)).toBe(360);

  await thumbnail.click();
  const preview = page.getByTestId('image-preview');
  await expect.poll(() => shownWidth(preview)).toBe(480);
  await page.keyboard.press('Escape');
  await preview.waitFor({ state: 'detached' });
});

test('a long press selects the paragraph under the finger, and its menu copies that or says why not', async () => {
  // Without these permissions, the test could not read the clipboard back.
  const page = await openHome(app, { ...PHONE, permissions: ['clipboard-read', 'clipboard-write'] });
  await send(page, 'Paint a picture.\n\nMake it sunny.');
  // The list keeps moving while the agent answers.
  await chatList(page).getByTestId('chat-image').waitFor();
  await page.getByTestId('chat-abort').waitFor({ state: 'detached' });
  const paragraph = bubble(page, 'user', 'Paint a picture.').getByText('Make it sunny.');
  await paragraph.scrollIntoViewIfNeeded();

  const touch = await finger(page);
  const field = page.getByTestId('in-place-selection');
  // A textarea keeps its selection as two offsets into its value. The text between them is what
  // the copy entry should take.
  const selected = () =>
    field.evaluate((area: HTMLTextAreaElement) => area.value.slice(area.selectionStart, area.selectionEnd));
  const copyByLongPress = async () => {
    // Measured anew for each press, as the list may have moved since the last one.
    const { x = 0, y = 0 } = (await paragraph.boundingBox()) ?? {};
    // Eight pixels inside the corner, so that the finger is on this paragraph and not on its edge.
    await touch('touchStart', { x: x + 8, y: y + 8 });
    // The finger stays down until the selection is there, so the test needs no fixed time for a
    // long press.
    await expect.poll(selected).toBe('Make it sunny.');
    await touch('touchEnd');
    await page.getByTestId('selection-menu-copy').tap();
    // The field has to be gone before the next press, or that one would find the old selection and
    // pass too early.
    await field.waitFor({ state: 'detached' });
  };
  await copyByLongPress();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Make it sunny.');

  await page.evaluate(() => {
    // Both ways of copying are closed here, the clipboard and the older command, so the app has to
    // give up and show the reason. The replacements live in this page, which is why the successful
    // copy comes first.
    navigator.clipboard.writeText = () => Promise.reject(new Error('Not in this window'));
    document.execCommand = () => false;
  });
  await copyByLongPress();
  await page.getByRole('dialog').getByText('Not in this window').waitFor();
});

test('a long press far down a long reply keeps the place and the selection, until the list is dragged', async () => {
  const page = await openHome(app, PHONE);
  await send(page, 'markdown');
  const reply = bubble(page, 'agent', 'That was the end of the page.');
  await reply.waitFor();
  const replyTop = async () => (await reply.boundingBox())?.y ?? 0;
  await chatList(page).evaluate((list) => list.scrollBy(0, -100));
  const top = await replyTop();
  // A precondition: the reply starts above the screen, so the finger below lands far down in it.
  expect(top).toBeLessThan(0);

  const touch = await finger(page);
  const menu = page.getByTestId('selection-menu');
  await touch('touchStart', { x: 30, y: 300 });
  await page.locator('[data-testid=in-place-selection]:focus').waitFor();
  await touch('touchEnd');
  // Simulates the list's correction for a row above that has grown.
  await chatList(page).evaluate((list) => {
    list.scrollTop -= 1;
    // The timer runs after the listeners of this scroll event, so the app has reacted to the
    // movement before the checks begin.
    return new Promise((resolve) => list.addEventListener('scroll', () => setTimeout(resolve)));
  });
  expect(await menu.isVisible()).toBe(true);
  // Scrolling back by one pixel moves the content down by one: a top of -500 becomes -499. With 0
  // digits, a difference below half a pixel is accepted.
  expect(await replyTop()).toBeCloseTo(top + 1, 0);
  const isSelected = (area: HTMLTextAreaElement) => area.selectionEnd > area.selectionStart;
  expect(await page.getByTestId('in-place-selection').evaluate(isSelected)).toBe(true);

  await touch('touchStart', { x: 200, y: 550 });
  // The finger travels 80 pixels down in steps and isn't lifted, so the menu has to close during
  // the drag and not at its end.
  for (const y of [570, 600, 630]) await touch('touchMove', { x: 200, y });
  await menu.waitFor({ state: 'detached' });
});

test('without a mouse, the buttons below a message show', async () => {
  // The screen keeps its desktop size, so touch is what makes the difference here and not a narrow
  // window.
  const page = await openHome(app, { ...DESKTOP, hasTouch: true });
  await send(page, 'hello');
  const fork = chatList(page).getByTestId('agent-message-fork');
  await fork.waitFor();
  expect(
    await fork.evaluate((button) => button.parentElement && getComputedStyle(button.parentElement).opacity),
  ).toBe('1');
});

test('with a mouse, hidden buttons ignore touches', async () => {
  const page = await openHome(app);
  const copy = chatList(page).getByTestId('agent-message-copy').last();
  // Asks the browser what lies at the middle of the button: for x 100 and width 20 that is 110. An
  // element that ignores pointers is passed over, so the answer is false although the button has
  // its place in the layout.
  const isHit = () =>
    copy.evaluate((button) => {
      const { x, y, width, height } = button.getBoundingClientRect();
      return button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  expect(await isHit()).toBe(false);
  await chatList(page).getByTestId('agent-bubble').last().hover();
  // Polled, because the change on hover may take a moment to arrive.
  await expect.poll(isHit).toBe(true);
});

test('after a reply was copied, typed words go on in the message', async () => {
  const page = await openHome(app);
  const reply = chatList(page).getByTestId('agent-bubble').last();
  const composer = shown(page, 'chat-composer');
  // Gives the composer the focus. No later step clicks it again, so the typed words reach it only
  // if both ways of copying leave the focus there or return it.
  await composer.click();
  await reply.click({ button: 'right' });
  await page.getByTestId('context-menu-copy').click();
  // The browser refuses the clipboard, so the app copies in another way. It is done once this second call is refused too.
  await page.evaluate(() => navigator.clipboard.writeText('').catch(() => {}));
  await page.keyboard.type('Thanks');
  await reply.hover();
  await chatList(page).getByTestId('agent-message-copy').last().click();
  await page.keyboard.type('!');
  expect(await composer.inputValue()).toBe('Thanks!');
});

test('on a computer with a touch screen, a long press opens the menu of a message', async () => {
  const page = await openHome(app);
  // Headless Chromium doesn't dispatch this event for a long touch.
  const reply = chatList(page).getByTestId('agent-bubble').last();
  await reply.evaluate((bubble) => {
    const { x, y } = bubble.getBoundingClientRect();
    // Bubbling lets listeners further up receive the event, and cancelable lets the app suppress
    // the browser's own menu.
    const press = { pointerType: 'touch', clientX: x, clientY: y, bubbles: true, cancelable: true };
    bubble.dispatchEvent(new PointerEvent('contextmenu', press));
  });
  await page.getByTestId('context-menu-reply').waitFor();
});
