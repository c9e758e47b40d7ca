/** What must be true once all is well again. */
import type { Page } from 'playwright-core';
import type { LocalMachine } from '../../local-platform/contract';
import { chatList } from '../support/chatList';
import { shown } from '../support/page';
import { type Conversation, storedMessages } from './conversations';
import type { Writer } from './writer';

/** Test ids of what tells of work under way, and of a message that got nowhere. */
const UNSETTLED = /^(message-sending|message-failed|live-tail|connection-banner|queued-message-.*)$/;
/** The agents may still have a few messages to answer. */
const SETTLED_AFTER_MS = 90_000;
const LOADED_AFTER_MS = 15_000;
const PAGES_MAX = 500;

/** `words` are those of the user. */
type Row = { key: string; text: string; words: string | undefined };

/** Goes through the conversations of a window, and notes what is wrong with it. */
export async function checkWindow(writer: Writer, machines: readonly LocalMachine[]): Promise<void> {
  const { page, conversations } = writer;
  const before = new Map<Conversation, Row[]>();
  for (const conversation of conversations) {
    await writer.attempt(`read ${conversation.sessionId}`, async () => {
      await writer.open(conversation);
      await writer.checkDraft(conversation);
      await writer.sendFailedAgain();
      const left = await settle(page);
      if (left.length > 0) await writer.note(`${conversation.sessionId} still shows ${left.join(', ')}`);

      const machine = machines.find(({ id }) => id === conversation.machineId);
      if (!machine) throw new Error('Its computer is gone');
      const stored = await storedMessages(machine, conversation.sessionId);
      const rows = await readTranscript(writer, usersWords, stored);
      before.set(conversation, rows);
      await writer.compare(
        `${conversation.sessionId} shows other messages than its computer has`,
        usersWords(rows),
        stored,
      );
      const sent = writer.sentTo(conversation);
      const arrived = stored.filter((text) => sent.includes(text));
      await writer.compare(
        `${conversation.sessionId} has lost or doubled messages`,
        [...arrived].sort(),
        [...sent].sort(),
      );
      await writer.compare(
        `${conversation.sessionId} has messages out of order`,
        arrived.filter(writer.wasSentOnce),
        sent.filter(writer.wasSentOnce),
      );
    });
  }
  await page.reload();
  await chatList(page).waitFor();
  for (const [conversation, rows] of before) {
    await writer.attempt(`read ${conversation.sessionId} again`, async () => {
      await writer.open(conversation);
      await settle(page);
      const again = await readTranscript(writer, wholeRows, wholeRows(rows));
      await writer.compare(
        `${conversation.sessionId} looks different after a reload`,
        wholeRows(rows),
        wholeRows(again),
      );
      await writer.checkDraft(conversation);
    });
  }
}

/** What still moves or waits for something when the time is up. */
async function settle(page: Page): Promise<string[]> {
  const deadline = Date.now() + SETTLED_AFTER_MS;
  let left = await unsettled(page);
  while (left.length > 0 && Date.now() < deadline) {
    await page.waitForTimeout(500);
    left = await unsettled(page);
  }
  return left;
}

async function unsettled(page: Page): Promise<string[]> {
  const spinning = await page.evaluate(() =>
    document
      .getAnimations()
      .filter(({ effect }) => effect?.getTiming().iterations === Number.POSITIVE_INFINITY)
      .flatMap(({ effect }) => (effect instanceof KeyframeEffect && effect.target) || [])
      .filter((element) => element.checkVisibility())
      .map((element) => {
        const place = element.closest('[data-testid]');
        return `something that spins in ${place?.getAttribute('data-testid')}`;
      }),
  );
  const marks = await shown(page, UNSETTLED).evaluateAll((elements) =>
    elements.map((element) => element.getAttribute('data-testid') ?? ''),
  );
  return [...spinning, ...marks];
}

const usersWords = (rows: readonly Row[]) => rows.flatMap(({ words }) => words ?? []);
const wholeRows = (rows: readonly Row[]) => rows.map(({ key, text }) => `${key}: ${text}`);

/** All rows, the oldest first: as soon as they tell what is wanted, or those that are there when the time is up. */
async function readTranscript(
  writer: Writer,
  tell: (rows: readonly Row[]) => string[],
  wanted: readonly string[],
): Promise<Row[]> {
  const { page } = writer;
  const deadline = Date.now() + LOADED_AFTER_MS;
  let rows = await pageUp(page);
  // At first a conversation shows what the device has kept of it.
  while (tell(rows).join() !== wanted.join() && Date.now() < deadline) {
    await writer.compare('DEBUG', tell(rows), wanted);
    await page.waitForTimeout(500);
    // A window that was paged back has let go of the newest.
    const toNewest = shown(page, 'chat-scroll-to-bottom');
    if (await toNewest.isVisible()) await toNewest.click();
    await toNewest.waitFor({ state: 'detached' });
    rows = await pageUp(page);
  }
  return rows;
}

/** By "Load older messages" up to the first row. */
async function pageUp(page: Page): Promise<Row[]> {
  const list = chatList(page);
  let read: Row[] = [];
  for (let pages = 0; pages < PAGES_MAX; pages++) {
    // A page may come by itself, too.
    await list.getByRole('progressbar').waitFor({ state: 'detached' });
    const rows = await list.locator('[data-anchor-key]').evaluateAll((elements) =>
      elements.map((row) => ({
        key: row.getAttribute('data-anchor-key') ?? '',
        text: row.textContent,
        words: row.querySelector('[data-testid=user-bubble]')?.textContent,
      })),
    );
    const known = new Set(rows.map(({ key }) => key));
    read = [...rows, ...read.filter(({ key }) => !known.has(key))];
    // Without a pointer, which would first scroll there: then the page comes by itself, and the button is gone.
    const isPressed = await list.evaluate((element) => {
      const older = element.querySelector<HTMLElement>('[data-testid=chat-load-older]');
      older?.click();
      return older !== null;
    });
    if (!isPressed) return read;
  }
  throw new Error('Its first message is never reached');
}
