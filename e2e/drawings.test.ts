/** Components that must not render again, whatever the size of the conversation or of the list. */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DESKTOP, startTestApp, type TestApp } from './support/app';
import { chatList, listAtRest, openChat, openHome, send } from './support/chatList';
import { drawingsDuring, watchDrawings } from './support/drawings';

const WATCHED_MS = 3000;
const THREADS = 40;

let app: TestApp;
beforeAll(async () => {
  app = await startTestApp({ withLongConversations: true });
});
afterAll(() => app?.close());

async function openLongChat(id: string): Promise<Page> {
  const page = await openChat(app, id, DESKTOP);
  await watchDrawings(page);
  // The address is the persona's by now, and would lead to its main conversation.
  await page.goto(`${app.platform.url}/session/${id}`);
  await page.getByTestId('chat-load-older').waitFor();
  await listAtRest(page);
  return page;
}

test('while an answer streams, only its own row is drawn, and not even that one below another screen', async () => {
  const page = await openLongChat('long-conversation');
  await send(page, 'essay 20000');
  // The start of the turn adds a row and changes the composer.
  await page.getByTestId('live-tail').getByText('3.', { exact: true }).waitFor();
  const drawn = await drawingsDuring(page, () => page.waitForTimeout(WATCHED_MS));
  expect(drawn.ofLiveRow).toBeGreaterThan(10);
  expect(drawn).toMatchObject({ ofRestOfList: 0, ofComposer: 0 });
  // The home reloads its threads now and then.
  expect(drawn.ofRestOfPage).toBeLessThan(5);
  // Each paragraph begins with its number, so no two are equal.
  const finished = [...drawn.markdown].filter(([text]) => /^\*\*\d+\.\*\*.*\n$/.test(text));
  expect(finished.length).toBeGreaterThan(0);
  expect(finished.filter(([, times]) => times > 1)).toEqual([]);

  await page.getByTestId('sidebar-more').click();
  await page.getByTestId('open-session-search').click();
  await chatList(page).waitFor({ state: 'hidden' });
  const covered = await drawingsDuring(page, () => page.waitForTimeout(WATCHED_MS));
  expect([covered.ofLiveRow, covered.ofRestOfList]).toEqual([0, 0]);
});

test('scrolling draws no row', async () => {
  // The agent writes nothing in this conversation meanwhile.
  const page = await openLongChat('very-long-conversation');
  await chatList(page).evaluate((list) => list.scrollBy(0, -list.clientHeight));
  await page.getByTestId('chat-scroll-to-bottom').waitFor();
  await listAtRest(page);
  const { ofRestOfList } = await drawingsDuring(page, () =>
    chatList(page).evaluate(async (list) => {
      for (let frame = 0; frame < 40; frame++) {
        list.scrollBy(0, frame < 20 ? -15 : 15);
        await new Promise(requestAnimationFrame);
      }
    }),
  );
  expect(ofRestOfList).toBe(0);
});

test('a thread that changes draws only its own row of the sidebar', async () => {
  const { machine } = app.platform;
  const call = (method: string, params: Record<string, unknown>) =>
    machine.call({ scope: machine.id, method, params });
  for (let n = 0; n < THREADS; n++) await call('wobba-task-create', { wobbaId: 'default', projectDir: '~' });
  const page = await openHome(app, DESKTOP);
  await page.addInitScript('globalThis.__name = (named) => named');
  await watchDrawings(page);
  await page.reload();
  await page.getByTestId('thread-history').click();
  const rows = page.getByTestId('wobba-sidebar').getByTestId(/^sidebar-row-(?!.*-main$|welcome$)/);
  await expect.poll(() => rows.count()).toBeGreaterThan(10);
  // The machine reports their folders later, which renders all of them once more.
  const drawnAtRest = () => drawingsDuring(page, () => page.waitForTimeout(1000));
  await expect.poll(async () => (await drawnAtRest()).threads.size, { timeout: 20_000 }).toBe(0);
  const sessionId = (await rows.nth(5).getAttribute('data-testid'))?.replace('sidebar-row-', '');
  const { threads } = await drawingsDuring(page, async () => {
    await call('set-session-name', { sessionId, name: 'Plant the beans' });
    await rows.getByText('Plant the beans').waitFor();
  });
  expect([...threads]).toEqual([sessionId]);
});
