/** The addresses of the app's pages. */
import { readdirSync } from 'node:fs';
import type { Page } from 'playwright-core';

/** A value that exists on the local platform for each parameter, by the route up to that parameter. */
const SAMPLES = new Map([
  ['/agent/[id]', 'gardener'],
  ['/calls/[contactId]', 'pip'],
  ['/machine/[id]', 'MACHINE'],
  ['/pane/session/[id]', 'long-conversation'],
  ['/plugin-page/[slug]', 'garden'],
  ['/plugin-page/[slug]/[entryId]', 'weather'],
  ['/remote/[machineId]', 'MACHINE'],
  ['/session/[id]', 'long-conversation'],
  ['/session/[id]/card/[cardId]', 'no-such-card'],
  ['/session/[id]/message/[messageId]', 'long-conversation-1999%230'],
  ['/session/[id]/task-thread/[threadId]', 'clover-beans'],
  ['/session/[id]/task/[taskId]', 'item:clover-fence'],
  ['/user/[id]', 'no-such-user'],
  ['/wobba/[id]', 'default'],
  ['/wobba/[id]/thread/[threadId]', 'long-conversation'],
]);

/** Every page except those for developers. */
export function addresses(machineId: string): string[] {
  return readdirSync('src/app/(app)', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.tsx') && !/^(dev|demo)\b|_layout|\+/.test(file))
    .map((file) => `/${file}`.replace(/(\/index)?\.tsx$/, '') || '/')
    .sort()
    .map((route) =>
      route.replace(/\[[^\]]+\]/g, (parameter, at: number) => {
        const sample = SAMPLES.get(route.slice(0, at) + parameter);
        if (!sample) throw new Error(`Add a value for the parameter ${parameter} of "${route}" to SAMPLES.`);
        return sample.replace('MACHINE', machineId);
      }),
    );
}

/** Navigates within the app, since a reload would start it again each time. */
export const visit = (page: Page, path: string) =>
  page.evaluate((to) => {
    history.pushState({ id: to }, '', to);
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }));
  }, path);
