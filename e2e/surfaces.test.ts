import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestApp, type TestApp } from './support/app';
import { chatList, listAtRest, openHome, send } from './support/chatList';
import { answerRequest } from './support/page';
import { clickInSidebar } from './support/sidebar';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

const inWelcome = async <Answer>(method: string, params: Record<string, unknown> = {}) =>
  (await app.platform.machine.call({ scope: 'welcome', method, params })) as Answer;

const surface = (page: Page) => chatList(page).getByTestId('a2ui-surface').last();

test('a form keeps the entered values and the changes of later messages, however often it is rendered', async () => {
  const page = await openHome(app);
  const redraw = async () => {
    const before = await surface(page).elementHandle();
    for (const id of ['long-conversation', 'welcome']) {
      await clickInSidebar(page, id);
      await page.getByTestId(`conversation-${id}`).filter({ visible: true }).waitFor();
    }
    // On a busy machine, the previous page is removed a moment after the new one appears.
    await expect.poll(() => before?.evaluate((element) => element.isConnected)).toBe(false);
  };
  await send(page, 'book a trip, slow');
  const name = surface(page).getByLabel('Name');
  await name.waitFor();
  // The form is mounted again when its reply is complete, which here happens in the middle of a word.
  const streamed = await surface(page).elementHandle();
  const isStreamed = () => streamed?.evaluate((element) => element.isConnected);
  await name.focus();
  await page.keyboard.type('Berg');
  await page.keyboard.press('Home');
  // On a busy machine, the reply may be complete by now.
  let typed = '';
  while (await isStreamed()) {
    await page.keyboard.press('A');
    typed += 'A';
  }
  await page.keyboard.type('nn ');
  expect(await name.inputValue()).toBe(`${typed}nn Berg`);
  await name.fill('Ann Berg');
  const book = surface(page).getByRole('button', { name: 'Book the trip' });
  await surface(page).getByRole('button', { name: 'increase' }).click();
  await surface(page).getByRole('button', { name: 'What time is it there?' }).click();
  await answerRequest(page.getByRole('dialog').getByRole('button', { name: 'Yes', exact: true }));
  await surface(page)
    .getByText(/^\d\d:\d\d$/)
    .waitFor();

  await redraw();
  expect(await surface(page).getByLabel('Name').inputValue()).toBe('Ann Berg');
  await surface(page).getByText('€303', { exact: true }).waitFor();

  await book.click();
  await surface(page).getByText('3 × train, in the name of Ann Berg').waitFor();
  await redraw();
  await surface(page).getByText('booked', { exact: true }).waitFor();
  expect(await surface(page).getByLabel('Name').inputValue()).toBe('Ann Berg');
});

test('a form on an older page shows all later changes', async () => {
  const say = (text: string) => inWelcome('queue-message', { id: crypto.randomUUID(), text });
  const transcript = async () => JSON.stringify(await inWelcome('get-session-messages', { limit: 500 }));
  const answer = async (text: string, expected: RegExp) => {
    await say(text);
    await expect.poll(async () => expected.exec(await transcript())?.[0] ?? '').not.toBe('');
    return expected.exec(await transcript())?.[0];
  };
  const surfaceId = await answer('book a trip, fast', /trip-\w+/);
  for (let count = 0; count < 30; count++) await say('Well, fast');
  const data = { name: 'Cleo', travellers: 4, way: 'boat' };
  const envelope = { v: 1, action: 'book_trip', data, source: { kind: 'widget', widgetId: surfaceId } };
  await answer(
    `Book the trip, fast.\n\n\`\`\`norvo-submit\n${JSON.stringify(envelope)}\n\`\`\``,
    /in the name of Cleo/,
  );

  const page = await openHome(app);
  await chatList(page).getByText(`已增量同步界面状态 · ${surfaceId}`).waitFor();
  const form = chatList(page).getByTestId('a2ui-surface').filter({ hasText: 'Cleo' });
  expect(await form.count()).toBe(0);
  await listAtRest(page);
  await chatList(page).getByTestId('chat-load-older').dispatchEvent('click');
  await form.getByText('booked', { exact: true }).waitFor();
  expect(await form.getByRole('button', { name: 'Book the trip' }).count()).toBe(0);
});

test("a tool's page can call the machine, but only after a press and an answer", async () => {
  const page = await openHome(app);
  await send(page, 'clock, fast');
  await chatList(page).getByText('The page above asks').waitFor();
  const clock = chatList(page).getByTestId('mcp-app').frameLocator('iframe');
  // A click by a script is refused.
  await clock.locator('#ask').evaluate((button: HTMLElement) => button.click());
  await clock.getByText('Physical user gesture required for tools/call').waitFor();
  await clock.locator('#ask').click();
  await answerRequest(page.getByRole('dialog').getByRole('button', { name: 'No', exact: true }));
  await clock.getByText('Not approved').waitFor();
  await clock.locator('#ask').click();
  await answerRequest(page.getByRole('dialog').getByRole('button', { name: 'Yes', exact: true }));
  await clock.getByText(/^\d\d:\d\d$/).waitFor();
});
