/** Uses the desktop app in one window of WebKitGTK, and checks the features that differ from Chromium. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { type LocalPlatform, startLocalPlatform } from '../local-platform';
import { WEB_FOLDER } from '../scripts/webBuild.mjs';
import { KEYS, openWebKitWindow, type WebKitWindow } from './webKitWindow';

const SCREENSHOTS = 'dist/reports/screenshots';
const APPEAR_MS = 20_000;
const [WIDE, NARROW, HEIGHT] = [1280, 860, 800];
/** Positions are rounded to whole pixels. */
const MAX_DRIFT_PX = 3;
// The home stays in the page beneath another conversation, so the last match is the one on screen.
const LIST = '[data-testid=chat-list]';
const COMPOSER = '[data-testid=chat-composer]';
const EDITOR = '[data-testid=message-editor] textarea';
/**
 * It has no line breaks, so the composer grows only by wrapping it.
 */
const LONG_TEXT = 'The beans want more water than the kale. '.repeat(4).trim();

/**
 * The tests share one page and build on each other: one looks for a line in the answer that the
 * test before it requested, and the last one moves an id that its predecessor set.
 */
let folder: string;
let platform: LocalPlatform;
let page: WebKitWindow;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'norvo-webkit-'));
  platform = await startLocalPlatform({ folder, webFolder: WEB_FOLDER, withLongConversations: true });
  page = await openWebKitWindow();
  await page.resize(WIDE, HEIGHT);
  await page.goto(platform.desktopUrl);
  // No script can run before the page's own. An earlier error would show on the start-up screen.
  await page.evaluate(() => {
    // Session storage survives a reload of the page, so errors noted before one still reach the
    // check after the test. Several errors are kept, one per line.
    const note = (error: unknown) => {
      sessionStorage.uncaught = `${sessionStorage.uncaught ?? ''}${error}\n`;
    };
    addEventListener('error', ({ message }) => note(message));
    addEventListener('unhandledrejection', ({ reason }) => note(reason));
    // React only logs what an error boundary has caught.
    console.error = note;
  });
});

// Reads and clears the notes in one step, so that an error counts against the test in which it
// happened and not against the next one too.
afterEach(async ({ task }) => {
  const uncaught = await page.evaluate(() => {
    const noted = sessionStorage.getItem('uncaught');
    sessionStorage.removeItem('uncaught');
    return noted;
  });
  // Comes before the assertion, which would end the hook when there was an error.
  if (uncaught || task.result?.state === 'fail') page.screenshot(`${SCREENSHOTS}/webkit-${task.id}.png`);
  expect(uncaught).toBeNull();
});

// The page is unset if its window didn't open, and the platform must be closed even then. The
// folder goes last, because the platform was started on it.
afterAll(async () => {
  await page?.close();
  await platform.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

const see = (words: string) =>
  // biome-ignore lint/performance/useDomNodeTextContent: the text of a hidden screen must not count.
  expect.poll(() => page.evaluate(() => document.body.innerText)).toContain(words);

/** Clicks the last element that matches the selector and begins with the text. */
async function click(selector: string, text = ''): Promise<void> {
  // This function and the next run in the page, so they take the selector and the text as
  // arguments and can't use those of the outer function.
  const findMiddle = (selector: string, text: string) => {
    const box = [...document.querySelectorAll(selector)]
      .findLast(({ textContent }) => textContent.startsWith(text))
      ?.getBoundingClientRect();
    return box && { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  };
  // Checks what lies on top at that point. A child of the target counts as the target, while
  // something that covers it makes the attempt fail.
  const takesPress = (selector: string, { x, y }: { x: number; y: number }) =>
    !!document.elementFromPoint(x, y)?.closest(selector);
  // The buttons below a message accept a click only once they are visible under the pointer.
  const moveThere = async () => {
    // Measured anew at each attempt, because the element may appear late or still be moving.
    const middle = await page.evaluate(findMiddle, selector, text);
    if (!middle) return null;
    await page.move(middle);
    return (await page.evaluate(takesPress, selector, middle)) && middle;
  };
  // Waits for the first attempt that returns a point, and clicks exactly there. It throws if none
  // succeeds within the time.
  await page.click(await vi.waitUntil(moveThere, APPEAR_MS));
}

async function send(message: string): Promise<void> {
  await click(COMPOSER);
  await page.type(message + KEYS.enter);
}

/**
 * Waits until the page itself reports the new width, so that what is measured next belongs to the
 * new layout.
 */
async function resize(width: number): Promise<void> {
  await page.resize(width, HEIGHT);
  await expect.poll(() => page.evaluate(() => innerWidth)).toBe(width);
}

/** The height of a text field, and the height of its hidden text. */
const measureField = (selector: string) =>
  page.evaluate((selector) => {
    const field = [...document.querySelectorAll(selector)].at(-1);
    // A cutOff of 0 means that the whole text fits. Without a field it isn't 0, so a poll for 0
    // goes on.
    return { height: field?.clientHeight ?? 0, cutOff: field && field.scrollHeight - field.clientHeight };
  }, selector);

const distanceFromTail = () =>
  page.evaluate((selector) => {
    const list = [...document.querySelectorAll(selector)].at(-1);
    // It is 0 at the very end. The offset can be a fraction while the heights are whole: 3000 -
    // 600 - 2399.5 leaves 0.5, which is why the tests accept anything below 2.
    return list && list.scrollHeight - list.clientHeight - list.scrollTop;
  }, LIST);

/** Measures once the line hasn't moved for ten frames. */
const topOfLineBeingRead = () =>
  page.evaluate(async () => {
    const line = document.getElementById('line-being-read');
    if (!line) throw new Error('The line was taken out of the list');
    // NaN equals nothing, so the first frame never counts as quiet, and at least eleven frames
    // pass. Any movement starts the count again.
    let top = Number.NaN;
    for (let quietFrames = 0; quietFrames < 10; ) {
      await new Promise(requestAnimationFrame);
      const now = line.getBoundingClientRect().top;
      quietFrames = now === top ? quietFrames + 1 : 0;
      top = now;
    }
    return top;
  });

test('the app starts', () => see('only a small stand-in'));

test('a page that an agent wrote runs, and receives a click', async () => {
  const sendReply = "norvo.send('The beans are up')";
  // The script also calls history.back(). The confirmation can only be found if the app is still
  // there afterwards.
  const text = `\`\`\`html-widget\n<button onclick="${sendReply}" style="width: 100%; height: 90px">Tell</button><script>history.back()</script>\n\`\`\``;
  const params = { id: crypto.randomUUID(), text };
  await platform.machine.call({ scope: 'welcome', method: 'queue-message', params });
  // Clicks again at each poll, so a click that came too early for the inner page does no harm to
  // the result.
  const clickAndLook = async () => {
    await click('[data-testid=html-widget-page]');
    return page.evaluate(() => document.querySelector('[data-testid=sandbox-confirm]')?.textContent);
  };
  await expect.poll(clickAndLook).toContain('The beans are up');
});

test("an address can't replace a page that an agent wrote", async () => {
  // A javascript: address that yields a string can replace the document with that string as HTML.
  // This one would then report 'free' to its parent every 50 ms.
  const freePage = `<body onload="setInterval(() => parent.postMessage('free', '*'), 50)">`;
  const address = `javascript:${JSON.stringify(freePage)}`;
  const script = `addEventListener('load', () => location.assign(${JSON.stringify(address)}))`;
  const text = `\`\`\`html-widget\n<p>Going away</p><script>${script}</script>\n\`\`\``;
  // Listens before the message is queued, so that neither the start of the page nor a report from
  // its replacement is missed.
  await page.evaluate(() => {
    addEventListener('message', ({ data }) => {
      if (String(data).endsWith('started'))
        sessionStorage.pagesStarted = Number(sessionStorage.pagesStarted ?? 0) + 1;
      if (data === 'free') sessionStorage.freePage = 'seen';
    });
  });
  const params = { id: crypto.randomUUID(), text };
  await platform.machine.call({ scope: 'welcome', method: 'queue-message', params });
  await expect.poll(() => page.evaluate(() => sessionStorage.getItem('pagesStarted'))).toBe('1');
  // That something doesn't happen can't be polled for. One second leaves room for about twenty
  // reports at 50 ms each.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(await page.evaluate(() => sessionStorage.getItem('freePage'))).toBeNull();
});

test('the list follows a streamed answer to its end', async () => {
  await send('essay 600');
  await see('That is the end of the essay.');
  // The end of the text can be in the page before the list has scrolled to it, hence the poll.
  await expect.poll(distanceFromTail).toBeLessThan(2);
});

test('a long conversation opens at its end', async () => {
  await click('[data-testid=thread-history]');
  await click('[data-testid=sidebar] [dir=auto]', '2,000 records');
  await see('Run git status');
  await expect.poll(distanceFromTail).toBeLessThan(2);
});

test('the composer grows with its text, also in a narrower window, and shrinks again', async () => {
  // The height to which the composer must return once the text is sent.
  const empty = await measureField(COMPOSER);
  await click(COMPOSER);
  // Inserts the text at once: on a busy machine, the driver needs most of the test's time to type so many keys.
  await page.evaluate((text) => document.execCommand('insertText', false, text), LONG_TEXT);
  await expect.poll(() => measureField(COMPOSER)).toMatchObject({ cutOff: 0 });
  const wide = await measureField(COMPOSER);
  expect(wide.height).toBeGreaterThan(empty.height);
  // The taller composer leaves the list less room, and the list must still show its end.
  await expect.poll(distanceFromTail).toBeLessThan(2);

  await resize(NARROW);
  await expect.poll(async () => (await measureField(COMPOSER)).height).toBeGreaterThan(wide.height);
  await resize(WIDE);
  // Equal, not just smaller: the field must give back all the height it gained in the narrow
  // window.
  await expect.poll(() => measureField(COMPOSER)).toEqual(wide);

  await page.type(KEYS.enter);
  await expect.poll(() => measureField(COMPOSER)).toEqual(empty);
  // Waits for the reply, so that the next test doesn't begin in the middle of it.
  await see('I cannot answer that properly');
});

test('the editor of a sent message grows with its text', async () => {
  await click('[aria-label="Edit and resend"]');
  await page.type(`${KEYS.enter}one${KEYS.enter}two`);
  await expect.poll(() => measureField(EDITOR)).toMatchObject({ cutOff: 0 });
  await page.type(KEYS.escape);
});

test('the list keeps its end when a row shrinks just before a message is added', async () => {
  // Simulates rows that shrink after a resize: the browser corrects the offset at once, and reports it only in the next
  // frame.
  await page.evaluate((selector) => {
    const list = [...document.querySelectorAll(selector)].at(-1);
    const spacer = Object.assign(document.createElement('div'), { style: 'height: 300px; flex: none' });
    // Goes into the first row in the page, above the end of the list, so its loss shifts
    // everything below.
    list?.querySelector('[data-anchor-key]')?.prepend(spacer);
    const shrink = ({ key }: KeyboardEvent) => {
      if (key !== 'Enter') return;
      spacer.style.height = '0';
      // Reading a position forces the layout at once, so the row has shrunk before the app handles
      // the key.
      list?.getBoundingClientRect();
    };
    // Listens in the capture phase on the window, ahead of handlers on the elements inside. It
    // stays for later tests, where the height is already 0.
    addEventListener('keydown', shrink, true);
  }, LIST);
  await send('markdown fast');
  await see('That was the end of the page.');
  await expect.poll(distanceFromTail).toBeLessThan(2);
});

test('the reader keeps their place while the rows above change height', async () => {
  await send('essay 4000 fast');
  await see('That is the end of the essay.');
  // Scrolls the last line of a long answer to the top of the list, so that the rest of its own row lies above it.
  await page.evaluate((listSelector) => {
    const list = [...document.querySelectorAll(listSelector)].at(-1);
    // Parents come before their children in document order, so the last match is the innermost
    // element with the text.
    const line = [...(list?.querySelectorAll('[dir=auto]') ?? [])].findLast((text) =>
      text.textContent?.includes('That was the end of the page.'),
    );
    if (!list || !line) throw new Error('The answer is not in the list');
    line.id = 'line-being-read';
    // With the line at 500 and the list's top at 80, it scrolls 420 further, and the line lands on
    // the list's upper edge.
    list.scrollTop += line.getBoundingClientRect().top - list.getBoundingClientRect().top;
  }, LIST);
  const start = await topOfLineBeingRead();
  // The reader must be away from the end, or following the tail could pass for keeping the place.
  expect(await distanceFromTail()).toBeGreaterThan(0);
  // Always compares with the first position, so small shifts in one direction add up instead of
  // passing one by one.
  const drift = async () => Math.abs((await topOfLineBeingRead()) - start);

  await resize(NARROW);
  // A soft expectation lets the test go on, so one run shows which of the three changes moved the
  // line.
  expect.soft(await drift(), 'in a narrower window').toBeLessThan(MAX_DRIFT_PX);
  await resize(WIDE);
  expect.soft(await drift(), 'in the wide window again').toBeLessThan(MAX_DRIFT_PX);

  // Simulates a picture whose height changes late, without a render of the list.
  await page.evaluate(() => {
    const picture = Object.assign(document.createElement('div'), { style: 'height: 200px; flex: none' });
    // Put at the start of the line's own row, it pushes the line down by its height unless the
    // offset is corrected.
    document.getElementById('line-being-read')?.closest('[data-anchor-key]')?.prepend(picture);
  });
  expect.soft(await drift(), 'under a late picture').toBeLessThan(MAX_DRIFT_PX);
});

test('an older page arrives above the reader without moving them', async () => {
  // The key of the first row in the page. It changes once older rows stand before it.
  const firstRow = () =>
    page.evaluate((selector) => {
      const list = [...document.querySelectorAll(selector)].at(-1);
      return list?.querySelector('[data-anchor-key]')?.getAttribute('data-anchor-key');
    }, LIST);
  const first = await firstRow();
  const start = await page.evaluate((selector) => {
    const list = [...document.querySelectorAll(selector)].at(-1);
    const row = list?.querySelectorAll('[data-anchor-key]')[2];
    if (!list || !row) throw new Error('The list has too few rows');
    // An id must be unique: with two, getElementById would return the first in the document, which
    // may be the old line.
    document.getElementById('line-being-read')?.removeAttribute('id');
    row.id = 'line-being-read';
    // Reaching the top is what makes the older page load. The position is read in the same script,
    // before new rows can come in between.
    list.scrollTop = 0;
    return row.getBoundingClientRect().top;
  }, LIST);
  await expect.poll(firstRow).not.toBe(first);
  expect(Math.abs((await topOfLineBeingRead()) - start)).toBeLessThan(MAX_DRIFT_PX);
});
