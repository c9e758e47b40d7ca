import type { Page } from 'playwright-core';

/**
 * Records what the page sends, receives and logs. A socket that is open already isn't recorded, so reload the page
 * afterwards.
 */
export function recordTraffic(page: Page): { wire: string[]; logged: string[] } {
  const wire: string[] = [];
  const logged: string[] = [];
  page.on('websocket', (socket) => {
    socket.on('framesent', ({ payload }) => wire.push(String(payload)));
    socket.on('framereceived', ({ payload }) => wire.push(String(payload)));
  });
  page.on('request', (request) => wire.push(`${request.url()} ${request.postData() ?? ''}`));
  page.on('console', (line) => logged.push(line.text()));
  return { wire, logged };
}
