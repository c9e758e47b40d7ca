/** What stays in place for the readers of an answer when it ends, and where a search opens it. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, PHONE, startTestApp, type TestApp } from './support/app';
import { chatList, openHome, send } from './support/chatList';
import { shown } from './support/page';

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp();
});
afterAll(() => app?.close());

const LAST_WORDS = 'That is the end of the essay.';
const WINDOWS = [
  ['phone', PHONE],
  ['desktop', DESKTOP],
] as const;

async function streamEssay(page: Page): Promise<void> {
  await send(page, 'essay 6000');
  await expect
    .poll(async () => (await page.getByTestId('live-tail').boundingBox())?.height ?? 0, { timeout: 20_000 })
    .toBeGreaterThan(1000);
}

/**
 * Measures after every frame until the answer is a message, and for some frames more. Returns how far the paragraph at the
 * middle of the screen has moved at most, and how much the list has shrunk at once.
 */
const watchEnd = (page: Page) =>
  chatList(page).evaluate(async (list) => {
    const rowsOf = () => [...list.querySelectorAll('[data-anchor-key]')];
    const paragraphs = () =>
      rowsOf()
        .flatMap((row) => [...row.querySelectorAll('[dir=auto]')])
        .filter((text) => /^\d+\. /.test(text.textContent));
    const middle = list.getBoundingClientRect().top + list.clientHeight / 2;
    const seen = paragraphs().findLast((text) => text.getBoundingClientRect().top < middle);
    const start = seen?.getBoundingClientRect().top ?? Number.NaN;
    const isLive = () => !!list.querySelector('[data-testid=live-tail]');
    let [moved, shrunk, height] = [0, 0, list.scrollHeight];
    for (let left = 30; left > 0; left -= isLive() ? 0 : 1) {
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      const now = paragraphs().findLast((text) => text.textContent === seen?.textContent);
      moved = Math.max(
        moved,
        Math.abs((now?.getBoundingClientRect().top ?? Number.POSITIVE_INFINITY) - start),
      );
      shrunk = Math.max(shrunk, height - list.scrollHeight);
      height = list.scrollHeight;
    }
    return { moved, shrunk };
  });

/**
 * While many other browsers keep the machine busy, about one run in fifty fails, mostly because the streamed text is gone
 * for some frames before its message is there.
 */
const ON_BUSY_MACHINE = { retry: 2 };

test.each(WINDOWS)(
  'who reads in the middle of an answer stays there when it ends, on a %s',
  ON_BUSY_MACHINE,
  async (_, window) => {
    const page = await openHome(app, window);
    await page.evaluate('globalThis.__name = (named) => named');
    await streamEssay(page);
    await send(page, 'hello');
    await shown(page, 'queued-messages-panel').waitFor();
    await chatList(page).hover();
    await page.mouse.wheel(0, -300);
    await shown(page, 'chat-scroll-to-bottom').waitFor();
    expect((await watchEnd(page)).moved).toBeLessThanOrEqual(1);
  },
);

test('what follows an answer never stands above it, not even for a moment', ON_BUSY_MACHINE, async () => {
  const page = await openHome(app);
  await page.evaluate('globalThis.__name = (named) => named');
  await streamEssay(page);
  await send(page, 'hello');
  await shown(page, 'queued-messages-panel').waitFor();
  // The answer's first line is in sight, with the question above it.
  await chatList(page).evaluate((list) => {
    const live = list.querySelector('[data-testid=live-tail]');
    list.scrollTop += (live?.getBoundingClientRect().top ?? 0) - list.getBoundingClientRect().top - 60;
  });
  await shown(page, 'chat-scroll-to-bottom').waitFor();
  expect((await watchEnd(page)).moved).toBeLessThanOrEqual(1);
});

test('what one has selected in an answer stays selected when it ends', async () => {
  const page = await openHome(app);
  await page.evaluate('globalThis.__name = (named) => named');
  await streamEssay(page);
  const third = await page
    .getByTestId('live-tail')
    .getByText(/^3\. /)
    .evaluate((paragraph) => {
      // Every paragraph ends like this.
      const { lastChild } = paragraph;
      const length = lastChild?.textContent?.length ?? 0;
      if (lastChild) getSelection()?.setBaseAndExtent(lastChild, length - 1, lastChild, length);
      return paragraph.textContent;
    });
  await watchEnd(page);
  const selected = await page.evaluate(() => {
    const paragraph = getSelection()?.anchorNode?.parentElement?.closest('[dir=auto]');
    return [String(getSelection()), paragraph?.textContent];
  });
  expect(selected).toEqual(['.', third]);
});

test('whoever follows an answer never sees it disappear before its message is there', async () => {
  const page = await openHome(app);
  await page.evaluate('globalThis.__name = (named) => named');
  await streamEssay(page);
  // The dots below an answer may come and go.
  expect((await watchEnd(page)).shrunk).toBeLessThan(100);
});

test.each(WINDOWS)(
  'a search opens a long answer at the words, and marks them, on a %s',
  async (_, window) => {
    const page = await openHome(app, window);
    await send(page, 'essay 6000 fast');
    await chatList(page).getByText(LAST_WORDS).last().waitFor();
    await page.goto(`${app.platform.url}/session/search?q=${encodeURIComponent(LAST_WORDS.toUpperCase())}`);
    await shown(page, 'search-hit').first().click();
    const marked = () =>
      page.evaluate(() => {
        const [range] = CSS.highlights.get('norvo-found-words') ?? [];
        const list = [...document.querySelectorAll('[data-testid=chat-list]')].find(
          ({ clientHeight }) => clientHeight,
        );
        if (!(range instanceof Range) || !list) return null;
        const [{ top, bottom }, view] = [range.getBoundingClientRect(), list.getBoundingClientRect()];
        return top > view.top && bottom < view.bottom ? range.toString() : 'out of sight';
      });
    await expect.poll(marked).toBe(LAST_WORDS);
  },
);
