import type { Page } from 'playwright-core';

/** Collects what the page sends, receives and logs. Its present socket isn't heard: load the page anew afterwards. */
export function overhear(page: Page): { wire: string[]; logged: string[] } {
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
