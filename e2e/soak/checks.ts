/** The checks that must pass once every fault has ended. */
import type { Page } from 'playwright-core';
import type { LocalMachine } from '../../local-platform/contract';
import { chatList } from '../support/chatList';
import { shown } from '../support/page';
import { type Conversation, storedMessages } from './conversations';
import type { Writer } from './writer';

/** The test ids of elements that show work in progress, or a message that wasn't delivered. */
const UNSETTLED = /^(message-sending|message-failed|live-tail|connection-banner|queued-message-.*)$/;
/** The agents may still have a few messages to answer. */
const SETTLED_AFTER_MS = 90_000;
const LOADED_AFTER_MS = 60_000;

/** `words` is the text of a user's message. */
type Row = { key: string; text: string; words: string | undefined };

/** Sends failed messages again, and waits until nothing is in progress. */
export async function settleWindow(writer: Writer): Promise<void> {
  for (const conversation of writer.conversations) {
    const { sessionId } = conversation;
    await writer.attempt(`settle ${sessionId}`, async () => {
      await writer.open(conversation);
      await writer.checkDraft(conversation);
      await writer.sendFailedAgain();
      const left = await leftUnsettled(writer.page);
      if (left.length > 0) await writer.note(`${sessionId} still shows ${left.join(', ')}`);
    });
  }
}

/** Compares what the window shows with what the machines have, and with what it shows after a reload. */
export async function checkWindow(writer: Writer, machines: readonly LocalMachine[]): Promise<void> {
  const { page, conversations } = writer;
  const before = new Map<Conversation, Row[]>();
  for (const conversation of conversations) {
    const { sessionId, machineId } = conversation;
    await writer.attempt(`read ${sessionId}`, async () => {
      const machine = machines.find(({ id }) => id === machineId);
      if (!machine) throw new Error('Its machine is gone');
      const stored = await storedMessages(machine, sessionId);
      await writer.open(conversation);
      const rows = await readTranscript(page, usersWords, stored);
      before.set(conversation, rows);
      await writer.compare(`${sessionId} differs from what its machine has`, usersWords(rows), stored);

      const sent = writer.sentTo(conversation);
      const arrived = stored.filter((text) => sent.includes(text));
      await writer.compare(
        `${sessionId} has lost or doubled messages`,
        [...arrived].sort(),
        [...sent].sort(),
      );
      const inOrder = (texts: readonly string[]) => texts.filter(writer.wasSentOnce);
      await writer.compare(`${sessionId} has messages out of order`, inOrder(arrived), inOrder(sent));
    });
  }

  await page.reload();
  await chatList(page).waitFor();
  for (const [conversation, rows] of before) {
    const { sessionId } = conversation;
    await writer.attempt(`read ${sessionId} again`, async () => {
      await writer.open(conversation);
      await writer.checkDraft(conversation);
      const again = await readTranscript(page, wholeRows, wholeRows(rows));
      await writer.compare(
        `${sessionId} looked different before a reload`,
        wholeRows(rows),
        wholeRows(again),
      );
    });
  }
}

/** The elements that still show work in progress when the time is up. */
async function leftUnsettled(page: Page): Promise<string[]> {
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

/**
 * Scrolls up to the first row, and returns all rows, the oldest first. They may take a while to contain what is wanted.
 */
async function readTranscript(
  page: Page,
  textsOf: (rows: readonly Row[]) => string[],
  wanted: readonly string[],
): Promise<Row[]> {
  const list = chatList(page);
  const deadline = Date.now() + LOADED_AFTER_MS;
  let read: Row[] = [];
  let lastKeys = '';
  while (Date.now() < deadline) {
    const rows = await list.evaluate(readRows);
    read = joined(read, rows);
    // The rows of a page appear a few at a time. The next page must not load before all of them are there.
    const keys = rows.map(({ key }) => key).join();
    const isAtTop = keys === lastKeys && !(await list.evaluate(pageUp));
    if (isAtTop && textsOf(read).join() === wanted.join()) break;
    lastKeys = keys;
    await page.waitForTimeout(200);
  }
  return read;
}

/** Runs in the page, like `pageUp`. */
function readRows(list: Element): Row[] {
  const rows = list.querySelectorAll<HTMLElement>('[data-anchor-key]:not([data-anchor-key^=__])');
  return [...rows].map((row) => ({
    key: row.dataset.anchorKey ?? '',
    text: row.textContent,
    words: row.querySelector('[data-testid=user-bubble]')?.textContent,
  }));
}

/** Returns false when there is nothing older. */
function pageUp(list: Element): boolean {
  const loadOlder = list.querySelector<HTMLElement>('[data-testid=chat-load-older]');
  list.scrollTop = 0;
  loadOlder?.click();
  return loadOlder !== null;
}

/**
 * The list drops its newest rows while older ones load. At first, it may only show the rows that are stored on the
 * device.
 */
function joined(read: readonly Row[], rows: Row[]): Row[] {
  const keys = new Set(rows.map(({ key }) => key));
  const isShown = ({ key }: Row) => keys.has(key);
  const first = read.findIndex(isShown);
  if (first < 0) return rows;
  return [...read.slice(0, first), ...rows, ...read.slice(read.findLastIndex(isShown) + 1)];
}
