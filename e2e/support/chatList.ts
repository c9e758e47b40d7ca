/** The actions of a reader in the chat list, and measurements of what they see. */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { signIn, type TestApp } from './app';
import { shown } from './page';

export const chatList = (page: Page) => shown(page, 'chat-list');

export async function openHome(app: TestApp, window?: BrowserContextOptions): Promise<Page> {
  const page = await app.open(window);
  await signIn(page, app.platform.account);
  await chatList(page).waitFor();
  return page;
}

export async function openChat(
  app: TestApp,
  sessionId: string,
  window?: BrowserContextOptions,
): Promise<Page> {
  const page = await openHome(app, window);
  // `tsx` wraps named functions in a call of this function, including those that run in the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.goto(`${app.platform.url}/session/${sessionId}`);
  await page.getByTestId(`conversation-${sessionId}`).getByTestId('chat-list').waitFor();
  return page;
}

/** Opens a conversation without any messages. */
export async function openEmptyConversation(app: TestApp) {
  const page = await app.open();
  await signIn(page, app.platform.account);
  await page.goto(`${app.platform.url}/session/empty-conversation`);
  const conversation = page.getByTestId('conversation-empty-conversation');
  return { page, conversation, field: conversation.getByTestId('chat-composer') };
}

export async function send(page: Page, text: string): Promise<void> {
  await shown(page, 'chat-composer').fill(text);
  await shown(page, 'chat-send').click();
}

export function distanceFromTail(page: Page): Promise<number> {
  return chatList(page).evaluate((list) => list.scrollHeight - list.clientHeight - list.scrollTop);
}

/** Waits until the list has rendered the same rows with the same height for some frames, and no page is loading. */
export async function listAtRest(page: Page): Promise<void> {
  await chatList(page).evaluate(async (list) => {
    let before = '';
    for (let quietFrames = 0; quietFrames < 10; ) {
      await new Promise(requestAnimationFrame);
      const now = `${list.querySelectorAll('[data-anchor-key]').length} ${list.scrollHeight}`;
      quietFrames =
        now === before && list.querySelector('[data-testid=chat-load-older]') ? quietFrames + 1 : 0;
      before = now;
    }
  });
}

/**
 * Scrolls to near the top, where an older page loads by itself. Tracks the line in the middle of the screen in every
 * frame, until some frames after the page has arrived. Returns its largest movement, in pixels.
 */
export function driftOnOlderPage(page: Page, scrollTop: number, framesAfter: number): Promise<number> {
  return chatList(page).evaluate(
    async (list, [top = 0, frames = 0]) => {
      const firstRow = () => list.querySelector('[data-anchor-key]')?.getAttribute('data-anchor-key');
      // Measures after the frame, since its resize observers may still move things.
      const afterFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      const first = firstRow();
      list.scrollTop = top;
      const middle = list.getBoundingClientRect().top + list.clientHeight / 2;
      const line = [...list.querySelectorAll('[data-anchor-key] [dir=auto]')].find(
        (text) => text.getBoundingClientRect().bottom > middle,
      );
      if (!line) throw new Error('No text in the middle of the list');
      const start = line.getBoundingClientRect().top;
      const deadline = performance.now() + 20_000;
      let drift = 0;
      for (let left = frames; left > 0; left -= firstRow() === first ? 0 : 1) {
        await afterFrame();
        if (!line.isConnected) throw new Error('The line was taken out of the list');
        if (performance.now() > deadline) throw new Error('No older page came');
        drift = Math.max(drift, Math.abs(line.getBoundingClientRect().top - start));
      }
      return drift;
    },
    [scrollTop, framesAfter],
  );
}
