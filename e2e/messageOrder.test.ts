/** Messages leave in the order in which they were written, whatever becomes of the connection and the computer meanwhile. */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { z } from 'zod';
import { startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

const SESSION = 'short-conversation';
/**
 * Parsing fails at once if the machine answers in another shape, instead of letting the tests
 * compare undefined texts.
 */
const PageSchema = z.object({ messages: z.array(z.object({ role: z.string(), text: z.string() })) });

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterEach(() => app?.close());

/**
 * The fault is stated the other way round: setComputer(false) sends machineOffline: true.
 */
const setComputer = (isOn: boolean) => app.platform.faults.cause({ machineOffline: !isOn });
const waiting = (page: Page) => shown(page, /^queued-message-/);

/** What the agent got from the user, the oldest first. */
async function received(count: number): Promise<string[]> {
  const { machine } = app.platform;
  const params = { sessionId: SESSION, limit: 100, offset: 0 };
  const { messages } = PageSchema.parse(
    await machine.call({ scope: machine.id, method: 'get-session-messages', params }),
  );
  // Answers of the agent become empty lists and so vanish, which leaves the texts of the user.
  const texts = messages.flatMap(({ role, text }) => (role === 'user' ? text : []));
  // The machine lists the newest first. From "three", "one", "essay 3000" and older texts, a count
  // of 3 takes the first three and turns them round to "essay 3000", "one", "three". Before enough
  // have arrived the result is shorter or holds older texts, so callers poll.
  return texts.slice(0, count).reverse();
}

test('what is written while the computer is off waits in view, and goes out by itself in its order', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/${SESSION}`);
  await send(page, 'essay 3000');
  // The answer has begun, so the computer goes off in the middle of it.
  await page.getByTestId('live-tail').waitFor();
  await setComputer(false);
  // The page must know that the computer is off before the next messages are written, as these are
  // meant to wait and not to fail on the way.
  await page.getByText('Remote · offline').waitFor();
  // The reader is somewhere else in the conversation.
  await chatList(page).evaluate((list) => {
    list.scrollTop = 0;
  });
  for (const text of ['one', 'two', 'three']) await send(page, text);
  await waiting(page).getByText('one', { exact: true }).waitFor();
  expect(await page.getByTestId('message-failed').count()).toBe(0);
  await waiting(page)
    .filter({ hasText: 'two' })
    .getByTestId(/^queued-delete-/)
    .click();
  // The deletion has to be done before the computer is back, or "two" could still go out.
  await waiting(page).getByText('two', { exact: true }).waitFor({ state: 'detached' });

  await setComputer(true);
  await expect.poll(() => received(3), { timeout: 60_000 }).toEqual(['essay 3000', 'one', 'three']);
  await waiting(page).first().waitFor({ state: 'detached' });
});

test('what waits when two tabs reload goes out in its order, each message once', async () => {
  const page = await openHome(app);
  // A second page of the same browser context shares its storage, as two tabs of one user do.
  const other = await page.context().newPage();
  for (const tab of [page, other]) await tab.goto(`${app.platform.url}/session/${SESSION}`);
  await chatList(other).waitFor();
  // The machine gets this one, and its answer is lost.
  const lost = { to: 'queue-message', ran: true, delayMs: 500, error: 'Target socket disconnected' };
  await app.platform.faults.cause({ answer: lost });
  await send(page, 'hello zero');
  // The message has arrived although the page was told of an error, so sending it again would be a
  // mistake.
  await expect.poll(() => received(1)).toEqual(['hello zero']);
  await setComputer(false);
  await shown(page, `conversation-${SESSION}`).getByText('vm is offline').waitFor();
  const texts = ['hello one', 'hello two', 'hello three'];
  for (const text of texts) await send(page, text);
  // Both tabs start anew with messages waiting, so both could try to send the same ones.
  await Promise.all([page.reload(), other.reload()]);
  await expect.poll(async () => (await waiting(page).count()) + (await waiting(other).count())).toBe(2);

  await setComputer(true);
  // Four texts are compared, one more than were waiting. A second copy of "hello two" would push
  // "hello zero" out of the four, and a missing one would let an older text in.
  await expect.poll(() => received(4), { timeout: 60_000 }).toEqual(['hello zero', ...texts]);
  for (const tab of [page, other]) {
    await waiting(tab).first().waitFor({ state: 'detached' });
    // Nothing that was sent may come back as a draft, in either tab.
    expect(await shown(tab, 'chat-composer').inputValue()).toBe('');
  }
});

test('what closed tabs have left goes out through the next one, before what is written there', async () => {
  const other = await openHome(app);
  const page = await other.context().newPage();
  await page.goto(`${app.platform.url}/session/${SESSION}`);
  await chatList(page).waitFor();
  // The tab closes while the agent wakes.
  await app.platform.faults.cause({ answer: { to: 'reconnect-session', delayMs: 2000 } });
  await send(page, 'hello one');
  // The delay planted above holds the session back for two seconds, so the tab closes before the
  // message is through.
  await page.close();
  await expect.poll(() => received(1), { timeout: 30_000 }).toEqual(['hello one']);

  await other.goto(`${app.platform.url}/session/${SESSION}`);
  await setComputer(false);
  await other.getByText('Remote · offline').waitFor();
  await send(other, 'hello two');
  await waiting(other).getByText('hello two').waitFor();
  // The new tab stays blank for now. Between the closing of the other tab and the visit below, no
  // tab runs the app, so "hello two" has to wait for the next one even though the computer is on
  // again.
  const next = await other.context().newPage();
  await other.close();
  await setComputer(true);
  await next.goto(`${app.platform.url}/session/${SESSION}`);
  // Written without waiting for "hello two" to leave, so the new message has to line up behind the
  // one left over.
  await send(next, 'hello three');
  await expect.poll(() => received(3)).toEqual(['hello one', 'hello two', 'hello three']);
});

test('on a line that drops every few seconds, no message overtakes another and none is lost', async () => {
  const page = await openHome(app);
  await page.goto(`${app.platform.url}/session/${SESSION}`);
  const texts = Array.from({ length: 8 }, (_, index) => `hello number ${index}`);
  // The trouble comes in a cycle of four, run twice: the line drops at 0 and 4, the computer goes
  // off at 1 and 5, an answer is lost from 2 and 6, and the computer returns at 3 and 7. The
  // series must end with the computer on: with six texts it would stay off after number 5, and the
  // poll below would run out of time.
  for (const [index, text] of texts.entries()) {
    if (index % 4 === 0) await app.platform.faults.cause({ drop: 'network' });
    if (index % 4 === 1) await setComputer(false);
    if (index % 4 === 2)
      await app.platform.faults.cause({
        answer: { to: 'queue-message', ran: true, error: 'Target socket disconnected' },
      });
    if (index % 4 === 3) await setComputer(true);
    await send(page, text);
  }
  await expect.poll(() => received(texts.length), { timeout: 60_000 }).toEqual(texts);
  // Trouble on the way is no reason to ask the user: nothing may be marked as failed.
  expect(await page.getByTestId('message-failed').count()).toBe(0);
});
