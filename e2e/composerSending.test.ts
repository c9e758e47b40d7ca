import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { PHONE, PHONE_BROWSER, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterEach(() => app?.close());

const field = (page: Page) => shown(page, 'chat-composer');
const written = (page: Page, text: string | RegExp) =>
  chatList(page).getByTestId('user-bubble').getByText(text);

/** Clicks the conversation's row in the sidebar. */
async function open(page: Page, sessionId: string): Promise<void> {
  await clickInSidebar(page, sessionId);
  await shown(page, `conversation-${sessionId}`).waitFor();
}

test('a new draft is there again in its own conversation and in another window', async () => {
  const page = await openHome(app);
  await open(page, 'long-conversation');
  await field(page).pressSequentially('hello world');
  await open(page, 'very-long-conversation');
  expect(await field(page).inputValue()).toBe('');
  await field(page).pressSequentially('something else');
  await open(page, 'long-conversation');
  expect(await field(page).inputValue()).toBe('hello world');

  const other = await page.context().newPage();
  await other.goto(`${app.platform.url}/session/long-conversation`);
  await expect.poll(() => field(other).inputValue()).toBe('hello world');
  await field(other).press('End');
  await field(other).pressSequentially(', again');
  await field(other).press('Enter');
  await written(page, 'hello world, again').waitFor();
  await expect.poll(() => field(page).inputValue()).toBe('');
});

test('a message that waits for its computer still does after a reload, and then goes out, also from another page', async () => {
  await app.platform.switchLaptop(true);
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/laptop-welcome`);
  const conversation = shown(page, 'conversation-laptop-welcome');
  await chatList(page).waitFor();
  await app.platform.switchLaptop(false);
  await conversation.getByText('travel-laptop is offline').waitFor();
  await send(page, 'Water the beans');
  await waiting(page).getByText('Water the beans').waitFor();
  await page.reload();
  await conversation.getByText('travel-laptop is offline').waitFor();
  await waiting(page).getByText('Water the beans').waitFor();
  expect(await field(page).inputValue()).toBe('');
  await page.goto(app.platform.url);
  await chatList(page).waitFor();
  const laptop = await app.platform.switchLaptop(true);
  const rows = async () => {
    const params = { sessionId: 'laptop-welcome', limit: 100, offset: 0 };
    return JSON.stringify(await laptop?.call({ scope: laptop.id, method: 'get-session-messages', params }));
  };
  await expect.poll(rows, { timeout: 15_000 }).toContain('Water the beans');
});

test('the drafts for all personas are there after a reload, even if their computer is off', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/wobba/clover`);
  await field(page).fill('Water the beans');
  await app.platform.faults.cause({ machineOffline: true });
  await shown(page, 'home-offline').waitFor();
  await page.reload();
  await shown(page, 'home-offline').waitFor();
  expect(await field(page).inputValue()).toBe('Water the beans');
});

const waiting = (page: Page) => shown(page, /^queued-message-/);
const settled = (page: Page) => shown(page, 'chat-abort').waitFor({ state: 'detached' });

/** The agent writes an essay, and these messages wait until it has finished. */
async function queueDuringTurn(page: Page, ...texts: string[]): Promise<void> {
  await send(page, 'essay 60000');
  await page.getByTestId('live-tail').getByText('1.', { exact: true }).waitFor();
  for (const text of texts) {
    await field(page).fill(text);
    await field(page).press('Enter');
    await waiting(page).getByText(text).waitFor();
  }
}

test('queued messages are edited, steered and deleted, whatever the connection does', async () => {
  const page = await openHome(app);
  await queueDuringTurn(page, 'alpha', 'beta');

  await field(page).pressSequentially('half a thought');
  await app.platform.faults.cause({ answer: { to: 'queue-remove', delayMs: 300 } });
  await waiting(page)
    .first()
    .getByTestId(/^queued-edit-/)
    .click();
  // The machine receives the change, but the connection ends before the machine can answer.
  await app.platform.faults.cause({ drop: 'network' });
  await expect.poll(() => field(page).inputValue()).toBe('alpha\n\nhalf a thought');

  await shown(page, /^queued-steer-/).click();
  await written(page, 'beta').waitFor();
  await field(page).press('Enter');
  await waiting(page).getByText('half a thought').waitFor();
  await field(page).fill('gamma');
  await field(page).press('Enter');
  await shown(page, /^queued-delete-/)
    .nth(1)
    .click();
  await waiting(page).getByText('gamma').waitFor({ state: 'detached' });

  // The second click doesn't stop the answer to the message that has waited.
  await shown(page, 'chat-abort').dblclick({ delay: 60 });
  await written(page, 'half a thought').waitFor();
  await chatList(page).getByText('or run ls.').waitFor();
  await settled(page);
  await page.reload();
  await written(page, 'half a thought').waitFor();
  const bubbles = await chatList(page).getByTestId('user-bubble').allInnerTexts();
  expect(bubbles.map((text) => text.split(/\s+/).join(' '))).toEqual([
    'essay 60000',
    'beta',
    'alpha half a thought',
  ]);
});

test('in a low window, a queue leaves room for the field and the header, whether it is folded or not', async () => {
  const page = await openHome(app, { ...PHONE, viewport: { width: 844, height: 390 } });
  // A session's composer is higher than that of a persona.
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await queueDuringTurn(page, 'one', 'two');
  for (const text of ['three', 'four', 'five', 'six', 'seven']) await send(page, text);
  await shown(page, 'queued-messages-toggle').click();
  const isInReach = async () => {
    const [menu, list, sendButton] = await Promise.all(
      ['open-drawer', 'queued-messages-scroll', 'chat-abort'].map((id) => shown(page, id).boundingBox()),
    );
    if (!menu || !list || !sendButton) return null;
    return list.y >= menu.y + menu.height && sendButton.y + sendButton.height <= 390;
  };
  await expect.poll(isInReach).toBe(true);
  await waiting(page).getByText('seven').scrollIntoViewIfNeeded();
});

test("above a phone's keyboard, a long text leaves the button that sends it in sight", async () => {
  const page = await openHome(app, { ...PHONE_BROWSER, viewport: { width: 360, height: 696 } });
  const sendBottom = async () => {
    await page.setViewportSize({ width: 360, height: 696 });
    await field(page).fill('one\ntwo\nthree\nfour\nfive');
    await page.setViewportSize({ width: 360, height: 396 });
    await page.waitForTimeout(300);
    const { y = Infinity, height = 0 } = (await shown(page, 'chat-send').boundingBox()) ?? {};
    return y + height;
  };
  await queueDuringTurn(page);
  await send(page, 'next');
  await waiting(page).getByText('next').waitFor();
  expect(await sendBottom()).toBeLessThan(396);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  await shown(page, 'empty-conversation').waitFor();
  expect(await sendBottom()).toBeLessThan(396);
});

test('a refusal in words that failed to reach the machine is still one after a reload', async () => {
  const page = await openHome(app);
  await send(page, 'buy the seeds');
  await shown(page, /^interaction-quote-/).click();
  await app.platform.faults.cause({ answer: { to: 'card-answer', error: 'The computer is busy' } });
  await field(page).fill('not this year');
  await field(page).press('Enter');
  await chatList(page).getByText('The computer is busy').waitFor();
  await page.reload();
  await page.getByText('Declining: Order the seeds for spring?').waitFor();
  expect(await field(page).inputValue()).toBe('not this year');
  await field(page).press('Enter');
  await chatList(page).getByText('You said: “not this year”').waitFor();
});

test("two quick presses send one message, and a refusal in words isn't sent as a message", async () => {
  const page = await openHome(app);
  await field(page).fill('run git status');
  await shown(page, 'chat-send').dblclick();
  await shown(page, /^interaction-quote-/).click();
  await app.platform.faults.cause({ answer: { to: 'permission', delayMs: 500 } });
  await field(page).pressSequentially('not now');
  await field(page).press('Enter');
  await field(page).press('Enter');
  await field(page).pressSequentially('And next');
  await expect.poll(() => field(page).inputValue()).toBe('And next');
  await settled(page);
  expect(await chatList(page).getByTestId('user-bubble').allInnerTexts()).toEqual(['run git status']);
});
