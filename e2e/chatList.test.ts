import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import {
  chatList,
  distanceFromTail,
  driftOnOlderPage,
  listAtRest,
  openChat,
  openHome,
  send,
} from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('a message sent after reading far back shows at the end of the conversation', async () => {
  const page = await openChat(app, 'long-conversation');
  for (let pages = 0; pages < 3; pages++) {
    await listAtRest(page);
    await chatList(page).getByTestId('chat-load-older').dispatchEvent('click');
  }
  await listAtRest(page);
  const backToTail = page.getByTestId('chat-scroll-to-bottom');
  await backToTail.waitFor();

  await send(page, 'Sent from far back');
  await chatList(page).getByText('Sent from far back', { exact: true }).waitFor();
  await backToTail.waitFor({ state: 'detached' });
});

test('who has clicked a control, and scrolls back until it is gone, scrolls on by keys', async () => {
  const page = await openChat(app, 'long-conversation');
  await listAtRest(page);
  await chatList(page).getByTestId('agent-message').last().hover();
  const copy = chatList(page).getByTestId('agent-message-copy').last();
  await copy.click();
  const clicked = await copy.elementHandle();
  while (await clicked?.evaluate((button) => button.isConnected)) {
    await page.mouse.wheel(0, -900);
    await listAtRest(page);
  }
  const place = await distanceFromTail(page);
  await page.keyboard.press('PageUp');
  await expect.poll(() => distanceFromTail(page)).toBeGreaterThan(place);
});

test('who reads on from far back comes to the newest message, and skips none', async () => {
  const page = await openChat(app, 'long-conversation');
  const list = chatList(page);
  for (let pages = 0; pages < 4; pages++) {
    await listAtRest(page);
    await list.getByTestId('chat-load-older').dispatchEvent('click');
  }
  await listAtRest(page);
  await list.hover();
  await page.mouse.wheel(0, -300);
  const backToTail = page.getByTestId('chat-scroll-to-bottom');
  await backToTail.waitFor();
  const largestMove = await list.evaluate(async (element) => {
    const places = () =>
      new Map(
        [...element.querySelectorAll('[data-anchor-key]')]
          .slice(0, -1)
          .map((row) => [row.getAttribute('data-anchor-key'), row.getBoundingClientRect().top]),
      );
    const deadline = performance.now() + 60_000;
    let largest = 0;
    let before = places();
    while (document.querySelector('[data-testid=chat-scroll-to-bottom]') && performance.now() < deadline) {
      element.scrollTop += 300;
      await new Promise(requestAnimationFrame);
      const now = places();
      const moves = [...before].flatMap(([key, top]) => (now.has(key) ? top - (now.get(key) ?? 0) : []));
      largest = Math.max(largest, moves.length > 0 ? Math.max(...moves) : Number.POSITIVE_INFINITY);
      before = now;
    }
    return largest;
  });
  expect(largestMove).toBeLessThanOrEqual(301);
  await backToTail.waitFor({ state: 'detached' });
});

test('the list follows a streaming answer, stands still under a pressed pointer, lets the reader leave it, and keeps their place on an older page', async () => {
  const page = await openChat(app, 'long-conversation');
  const isAtTail = () => expect.poll(() => distanceFromTail(page)).toBeLessThanOrEqual(2);
  const offset = () => chatList(page).evaluate((list) => list.scrollTop);
  const streamGrows = async () => {
    const height = async () => (await page.getByTestId('live-tail').boundingBox())?.height ?? 0;
    await expect.poll(height).toBeGreaterThan((await height()) + 100);
  };
  await listAtRest(page);
  await isAtTail();

  await send(page, 'essay 100000\nfrom a composer\nthat gets shorter as it sends');
  await streamGrows();
  await isAtTail();

  await chatList(page).hover();
  await page.mouse.down();
  const pressed = await offset();
  await streamGrows();
  expect(await offset()).toBe(pressed);
  await page.mouse.up();
  await isAtTail();

  await page.mouse.wheel(0, -600);
  const backToTail = page.getByTestId('chat-scroll-to-bottom');
  await backToTail.waitFor();
  await streamGrows();
  const left = await offset();
  await streamGrows();
  expect(await offset()).toBe(left);

  // At the very top, browsers don't keep the reader's place by themselves.
  expect(await driftOnOlderPage(page, 0, 10)).toBeLessThanOrEqual(1);

  await backToTail.click();
  await backToTail.waitFor({ state: 'detached' });
  await streamGrows();
  await isAtTail();
});

test('a text that is expanded at the end of the list stays at the place where it was cut', async () => {
  const page = await openHome(app);
  await send(page, 'letter');
  await chatList(page).getByText('I have read all of it.').last().waitFor();
  const greeting = chatList(page).getByText('Dear agent,').last();
  const place = async () => Math.round((await greeting.boundingBox())?.y ?? 0);
  const before = await place();
  await chatList(page).getByText('Show more').last().click();
  await page.getByTestId('chat-scroll-to-bottom').waitFor();
  expect(await place()).toBe(before);
  await send(page, 'hello');
  await chatList(page).getByText('I am only a stand-in').last().waitFor();
  await expect.poll(() => distanceFromTail(page)).toBeLessThanOrEqual(2);
});

test('a conversation whose newest page shows nothing leads to its older messages', async () => {
  const page = await openChat(app, 'long-conversation');
  const body = { success: true, messages: [], ledgerEpoch: 1, nextBeforeSeq: 100 };
  await app.platform.faults.cause({ answer: { to: 'get-session-messages', times: 100, body } });
  await page.reload();
  const loadOlder = chatList(page).getByTestId('chat-load-older');
  const bubbles = chatList(page).getByTestId('user-bubble');
  await expect.poll(async () => [await bubbles.count(), await loadOlder.count()]).toEqual([0, 1]);
  await app.platform.faults.clear();
  // The list may load the page by itself, and then removes the button before the click.
  await Promise.race([loadOlder.click(), bubbles.first().waitFor()]);
  await bubbles.first().waitFor();
});
