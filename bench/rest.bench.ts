/**
 * A signed-in window that nobody uses. It may only repeat requests for data that no event announces, and must not
 * render anything.
 */
import type { Page } from 'playwright-core';
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { openHome } from '../e2e/support/chatList';
import { drawingsDuring, watchDrawings } from '../e2e/support/drawings';
import type { Measurement } from './measure';

/** By then, the work that the start postpones until the page is idle has ended. */
const SETTLING_MS = 20_000;
const REST_MS = 60_000;
/**
 * The requests for data that no event announces, with their highest number a minute: the machines, and the home's
 * badges and threads.
 */
const TIMED = new Map([
  ['/v1/machines', 3],
  ['inbox-source-sessions', 2],
  ['wobba-threads', 2],
  ['plugin-rpc', 2],
]);

export const measurements: Measurement[] = [
  {
    name: 'signed-in window at rest for a minute',
    wanted: 'no drawing, and only timed requests',
    run: async () => {
      const app = await startTestApp();
      try {
        const page = await openHome(app, DESKTOP);
        await watchDrawings(page);
        const sent = noteSent(page);
        await page.reload();
        await page.waitForTimeout(SETTLING_MS);
        sent.clear();
        const drawn = await drawingsDuring(page, () => page.waitForTimeout(REST_MS));
        const drawings = drawn.ofRestOfList + drawn.ofComposer + drawn.ofRail + drawn.ofRestOfPage;
        const others = [...sent].filter(([what, count]) => count > (TIMED.get(what) ?? 0));
        return [
          `${drawings} drawings, ${others.length} requests that aren't timed`,
          ...[...sent].map(([what, count]) => `${count} × ${what}`),
        ];
      } finally {
        await app.close();
      }
    },
  },
];

/** Counts how often the page requests each path, and calls each method of a machine over the socket. */
function noteSent(page: Page): Map<string, number> {
  const sent = new Map<string, number>();
  const note = (what: string) => sent.set(what, (sent.get(what) ?? 0) + 1);
  page.on('request', (request) => note(new URL(request.url()).pathname));
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      const text = String(payload);
      const method = /"method":"(?:[^":]*:)?([^"]+)"/.exec(text)?.[1];
      // The socket's own messages, such as the answer to its ping, have no body.
      if (method ?? text.includes('[')) note(method ?? text.slice(0, 40));
    }),
  );
  return sent;
}
