/**
 * The chat list in Chromium, with the ready-made conversation of 20,000 records. It must open at its end. A streaming
 * answer must only render the live row, and block the page for no more than 50 ms. An older page must not move the line
 * in the middle of the screen by more than 1 px.
 */
import type { Page } from 'playwright-core';
import { DESKTOP, PHONE, startTestApp, type TestApp } from '../e2e/support/app';
import {
  chatList,
  distanceFromTail,
  driftOnOlderPage,
  listAtRest,
  openChat,
  openHome,
  send,
} from '../e2e/support/chatList';
import { drawingsDuring, watchDrawings } from '../e2e/support/drawings';
import { tasksDuring } from './chatPage';
import { type Measurement, median } from './measure';

const SESSION = 'very-long-conversation';
const OPENINGS = 7;
const STREAM_MS = 30_000;
const OLDER_PAGES = 10;
/** Longer than the pause between automatic loads. */
const FRAMES_AFTER_PAGE = 60;
const NO_LONG_TASK = 'no task over 50 ms';

export const measurements: Measurement[] = [
  {
    name: 'chat of 20,000 records: opening',
    wanted: '0 px from the end, at most × 1.5 of one of 200 records',
    run: () =>
      withChat(DESKTOP, async (page, app) => {
        await page.addInitScript(noteFirstPicture);
        const opened: number[] = [];
        const shortOpened: number[] = [];
        const started: number[] = [];
        let distance = 0;
        for (let round = 0; round < OPENINGS; round++) {
          await page.goto(`${app.platform.url}/session/${SESSION}`);
          const fromStart = await firstPicture(page);
          started.push(fromStart.at);
          const fromApp = await openFromHome(app, '20,000 records');
          opened.push(fromApp.ms);
          shortOpened.push((await openFromHome(app, '200 records')).ms);
          distance = Math.max(distance, fromStart.distance, fromApp.distance);
        }
        return [
          `${Math.round(median(opened))} ms, × ${(median(opened) / median(shortOpened)).toFixed(2)} of 200 records`,
          `${Math.round(median(started))} ms with the app's start`,
          `first picture ${distance} px from the end`,
        ];
      }),
  },
  {
    name: 'chat: 30 s of streaming',
    wanted: NO_LONG_TASK,
    run: () =>
      withChat(DESKTOP, async (page) => {
        await streamUnderWay(page, 'essay 20000');
        const tasks = await tasksDuring(page, () => page.waitForTimeout(STREAM_MS));
        return [`${tasks}`, `${Math.round(await distanceFromTail(page))} px from the end`];
      }),
  },
  {
    name: 'chat: the beginning and the end of a turn',
    wanted: NO_LONG_TASK,
    run: () =>
      withChat(DESKTOP, async (page) => {
        const beginning = await tasksDuring(page, () => streamUnderWay(page, 'essay 5000'));
        const end = await tasksDuring(page, async () => {
          await streamEnd(page);
          await listAtRest(page);
        });
        return [`sending: ${beginning}`, `an answer of 5 KB settles: ${end}`];
      }),
  },
  {
    name: 'chat: drawings in 30 s of streaming',
    wanted: 'only the live row',
    run: () =>
      withChat(DESKTOP, async (page) => {
        await streamUnderWay(page, 'essay 20000');
        const drawn = await drawingsDuring(page, () => page.waitForTimeout(STREAM_MS));
        return [
          `live row ${drawn.ofLiveRow}, rest of the list ${drawn.ofRestOfList}, composer ${drawn.ofComposer}, rest of the page ${drawn.ofRestOfPage}`,
        ];
      }),
  },
  {
    name: 'chat: a stream of 40 KB, past the live buffer',
    wanted: `each line drawn once, ${NO_LONG_TASK}`,
    run: () =>
      withChat(DESKTOP, async (page) => {
        let tasks = '';
        const { markdown } = await drawingsDuring(page, async () => {
          tasks = await tasksDuring(page, async () => {
            await streamUnderWay(page, 'fast essay 40960');
            await streamEnd(page);
          });
        });
        // Each paragraph begins with its number, so no two are equal.
        const lines = [...markdown].filter(([text]) => /^\*\*\d+\.\*\*.*\n$/.test(text));
        const times = lines.reduce((sum, [, count]) => sum + count, 0);
        return [`${lines.length} finished lines drawn ${times} times`, `from sending to settling: ${tasks}`];
      }),
  },
  {
    name: 'chat: drawings while scrolling',
    wanted: 'none',
    run: () =>
      withChat(DESKTOP, async (page) => {
        await chatList(page).evaluate((list) => list.scrollBy(0, -list.clientHeight));
        await page.getByTestId('chat-scroll-to-bottom').waitFor();
        await page.waitForTimeout(500);
        const { ofLiveRow, ofRestOfList } = await drawingsDuring(page, () =>
          chatList(page).evaluate(async (list) => {
            for (let frame = 0; frame < 200; frame++) {
              list.scrollBy(0, frame < 100 ? -15 : 15);
              await new Promise(requestAnimationFrame);
            }
          }),
        );
        return [`${ofLiveRow + ofRestOfList} in 200 frames`];
      }),
  },
  ...[
    { how: 'desktop size', window: DESKTOP, anchoring: true },
    { how: 'phone size', window: PHONE, anchoring: true },
    { how: "without the browser's scroll anchoring", window: DESKTOP, anchoring: false },
  ].map(({ how, window, anchoring }) => ({
    name: `chat: ${OLDER_PAGES} older pages, ${how}`,
    wanted: 'moved by at most 1 px',
    run: () =>
      withChat(window, async (page) => {
        if (!anchoring) await page.addStyleTag({ content: '* { overflow-anchor: none !important }' });
        let drift = 0;
        const tasks = await tasksDuring(page, async () => {
          for (let number = 0; number < OLDER_PAGES; number++) {
            // At the very top, browsers don't keep the reader's place by themselves. Further down they do, in addition
            // to the list.
            drift = Math.max(drift, await driftOnOlderPage(page, (number % 3) * 137, FRAMES_AFTER_PAGE));
          }
        });
        return [`the line moved by ${drift.toFixed(2)} px at most`, `${tasks}`];
      }),
  })),
];

/** Opens a new window, so that the device's cache of messages has no effect. */
async function openFromHome(app: TestApp, name: string): Promise<{ ms: number; distance: number }> {
  const page = await openHome(app);
  await page.getByTestId('thread-history').click();
  await page.evaluate(noteFirstPicture);
  const clickedAt = await page.getByText(name, { exact: true }).evaluate((link: HTMLElement) => {
    const now = performance.now();
    link.click();
    return now;
  });
  const { at, distance } = await firstPicture(page);
  await page.context().close();
  return { ms: at - clickedAt, distance };
}

async function withChat(
  window: typeof DESKTOP,
  measure: (page: Page, app: TestApp) => Promise<string[]>,
): Promise<string[]> {
  const app = await startTestApp({ withLongConversations: true });
  try {
    const page = await openChat(app, SESSION, { ...window, reducedMotion: 'no-preference' });
    await watchDrawings(page);
    // The address is the persona's by now, and would lead to its main conversation.
    await page.goto(`${app.platform.url}/session/${SESSION}`);
    await page.getByTestId('chat-load-older').waitFor();
    await listAtRest(page);
    return await measure(page, app);
  } finally {
    await app.close();
  }
}

/** By the third paragraph of the answer, the start of the turn is over, which adds a row and changes the composer. */
async function streamUnderWay(page: Page, request: string): Promise<void> {
  await send(page, request);
  await page.getByTestId('live-tail').getByText('3.', { exact: true }).waitFor();
}

/** Waits within the page, because a locator's polling would be one of the measured tasks. */
function streamEnd(page: Page): Promise<void> {
  return page.evaluate(async () => {
    const live = document.querySelector('[data-testid=live-tail]');
    while (live?.isConnected) await new Promise((resolve) => setTimeout(resolve, 200));
  });
}

declare global {
  var firstChatPicture: Promise<{ at: number; distance: number }>;
}

/** Runs in the page: records the first frame that shows rows of the long conversation. */
function noteFirstPicture(): void {
  globalThis.firstChatPicture = (async () => {
    for (;;) {
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      const list = document
        .querySelector('[data-testid=chat-load-older]')
        ?.closest('[data-testid=chat-list]');
      if (list)
        return { at: performance.now(), distance: list.scrollHeight - list.clientHeight - list.scrollTop };
    }
  })();
}

function firstPicture(page: Page) {
  return page.evaluate(() => firstChatPicture);
}
