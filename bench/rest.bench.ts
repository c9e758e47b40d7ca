/** A signed-in window that nobody touches. It may ask again for what only asking can tell, and draws nothing. */
import type { Page } from 'playwright-core';
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { openHome } from '../e2e/support/chatList';
import { drawingsDuring, watchDrawings } from '../e2e/support/drawings';
import type { Measurement } from './measure';

/** What the start leaves for idle moments is over by then. */
const SETTLING_MS = 20_000;
const REST_MS = 60_000;
/** What only asking can tell, and how often a minute may hold it: the machines, and the home's badges and threads. */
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

/** How often the page asked for each path, and called each method of a machine over the socket. */
function noteSent(page: Page): Map<string, number> {
  const sent = new Map<string, number>();
  const note = (what: string) => sent.set(what, (sent.get(what) ?? 0) + 1);
  page.on('request', (request) => note(new URL(request.url()).pathname));
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      const text = String(payload);
      const method = /"method":"(?:[^":]*:)?([^"]+)"/.exec(text)?.[1];
      // A message of the socket's own, such as the answer to its ping, has no body.
      if (method ?? text.includes('[')) note(method ?? text.slice(0, 40));
    }),
  );
  return sent;
}
