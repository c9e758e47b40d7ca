/** Helpers for finding and pressing things on any page. */
import type { Locator, Page } from 'playwright-core';

/** Finds the visible element. The screens below the current one stay in the page, but hidden. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

/** Presses a button of the open dialog. */
export const answerDialog = (page: Page, button: string) =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();

/** Waits until all answers on the screen take a press. */
export const untilSeen = (page: Page) => page.locator('body').evaluate(answersSeen);

/** The prototypes whose presses look first. */
const lookingFirst = new WeakSet<object>();

/**
 * Makes `click()`, `dblclick()` and `tap()` of locators look first, as users do: an answer takes no press before it can have been
 * seen where it is. `page.mouse` and `page.touchscreen` don't wait.
 */
export function lookBeforePresses(page: Page): void {
  const locators: Pick<Locator, 'click' | 'dblclick' | 'tap'> = Object.getPrototypeOf(page.locator('body'));
  if (lookingFirst.has(locators)) return;
  lookingFirst.add(locators);
  const { click, dblclick, tap } = locators;
  locators.click = async function (this: Locator, options) {
    await look(this, options);
    return click.call(this, options);
  };
  locators.dblclick = async function (this: Locator, options) {
    await look(this, options);
    return dblclick.call(this, options);
  };
  locators.tap = async function (this: Locator, options) {
    await look(this, options);
    return tap.call(this, options);
  };
}

async function look(button: Locator, { force, timeout }: { force?: boolean; timeout?: number } = {}) {
  if (force) return;
  await button.evaluate(answersSeen, undefined, { timeout }).catch((error: Error) => {
    // The page may have changed meanwhile, which the press itself can deal with.
    if (error.name === 'TimeoutError') throw error;
  });
}

/**
 * Runs in the page. Answers that have just moved look ready until the app's next look at them, which a busy machine delays.
 */
const answersSeen = (element: Element) =>
  new Promise<void>((resolve) => {
    const isButton = element !== document.body;
    if (isButton && (!element.closest('[data-seen-first]') || element.closest('[data-way-out]'))) {
      return resolve();
    }
    if (isButton) element.scrollIntoView({ block: 'nearest' });
    let looks = 0;
    const looking = setInterval(() => {
      const waiting = [...document.querySelectorAll('[data-seen-first=waits]')].filter(
        (row) => !isButton || row.contains(element),
      );
      looks = waiting.some((row) => row.checkVisibility({ visibilityProperty: true })) ? 0 : looks + 1;
      if (looks < 10) return;
      clearInterval(looking);
      resolve();
    }, 50);
  });

/** Turns to another tab, or back. Chromium counts every page of a test as visible. */
export const showDocument = (page: Page, state: DocumentVisibilityState) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

/**
 * Chromium sends the first clicks on a new frame to the page around it, so this repeats the click until the button has
 * received one.
 */
export async function clickInFrame(button: Locator): Promise<void> {
  const element = await button.elementHandle();
  await element?.evaluate((target: HTMLElement) => {
    target.addEventListener('click', () => target.setAttribute('data-clicked', ''));
  });
  const isClicked = () => element?.evaluate((target: HTMLElement) => target.hasAttribute('data-clicked'));
  do await button.click({ timeout: 1000 }).catch(() => {});
  while (
    // Fails when the click has closed the frame.
    !(await isClicked()?.catch(() => true))
  );
}

/**
 * Posts "forged" to every frame from another one, and "own" to the page from itself. Returns which of these messages
 * the framed page has received.
 */
export async function receivedInFrame(page: Page, body: Locator): Promise<unknown> {
  await body.evaluate(() => {
    const received: unknown[] = [];
    Reflect.set(window, 'received', received);
    addEventListener('message', ({ data }) => {
      if (data === 'forged' || data === 'own') received.push(data);
    });
  });
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const addFrame = (script: string) => {
          const frame = document.createElement('iframe');
          frame.setAttribute('sandbox', 'allow-scripts');
          frame.srcdoc = `<script>${script}</script>`;
          document.body.append(frame);
          return frame;
        };
        // A frame that accepts every message.
        const witness = addFrame(`onmessage = ({ data }) => parent.postMessage('received ' + data, '*')`);
        addEventListener('message', ({ data }) => data === 'received forged' && resolve());
        witness.onload = () =>
          addFrame(`for (let i = 0; i < top.length; i++) top[i].postMessage('forged', '*')`);
      }),
  );
  return body.evaluate(async () => {
    await new Promise<void>((resolve) => {
      addEventListener('message', ({ data }) => data === 'own' && resolve());
      window.postMessage('own', '*');
    });
    return Reflect.get(window, 'received');
  });
}
