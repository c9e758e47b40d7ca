/**
 * The cost of a conversation whose agent writes while another screen covers it. The conversation stays mounted, so that
 * going back is instant.
 */
import type { Page } from 'playwright-core';
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { chatList, openChat, send } from '../e2e/support/chatList';
import { processorTimeDuring } from './chatPage';
import { type Measurement, median } from './measure';

const SESSION = 'long-conversation';
const STRETCHES = 5;
const STRETCH_MS = 3000;

export const measurements: Measurement[] = [
  {
    name: 'chat: a stream in a hidden conversation',
    wanted: 'at most 20 % of a visible one',
    run: async () => {
      const app = await startTestApp({ withLongConversations: true });
      try {
        // Measures the baseline before the agent works, whose marks in the sidebar pulse meanwhile.
        const page = await openChat(app, SESSION, DESKTOP);
        await cover(page);
        const quiet = await processorTime(page);
        await page.goBack();
        await send(page, 'essay 20000');
        await page.getByTestId('live-tail').getByText('3.', { exact: true }).waitFor();
        const visible = (await processorTime(page)) - quiet;

        await cover(page);
        const hidden = (await processorTime(page)) - quiet;
        return [
          `${Math.round((100 * hidden) / visible)} %`,
          `${Math.round(hidden)} and ${Math.round(visible)} ms in ${STRETCH_MS / 1000} s`,
        ];
      } finally {
        await app.close();
      }
    },
  },
];

/** The median of several intervals, since other programs and the page's own polls disturb single ones. */
async function processorTime(page: Page): Promise<number> {
  const times: number[] = [];
  while (times.length < STRETCHES) {
    times.push(await processorTimeDuring(page, () => page.waitForTimeout(STRETCH_MS)));
  }
  return median(times);
}

/** Opens another screen and waits until it has been rendered. */
async function cover(page: Page): Promise<void> {
  await page.getByTestId('sidebar-more').click();
  await page.getByTestId('open-session-search').click();
  await chatList(page).waitFor({ state: 'hidden' });
  await page.waitForTimeout(2000);
}
