import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, distanceFromTail, driftOnOlderPage, listAtRest, openChat, send } from './support/chatList';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

test('the list follows a streaming answer, lets the reader leave it, and keeps their place on an older page', async () => {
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
  await page.mouse.wheel(0, -600);
  const backToTail = page.getByTestId('chat-scroll-to-bottom');
  await backToTail.waitFor();
  await streamGrows();
  const left = await offset();
  await streamGrows();
  expect(await offset()).toBe(left);

  // At the very top a browser keeps nobody's place by itself.
  expect(await driftOnOlderPage(page, 0, 10)).toBeLessThanOrEqual(1);

  await backToTail.click();
  await backToTail.waitFor({ state: 'detached' });
  await streamGrows();
  await isAtTail();
});
