/** How long the tasks of a page take. */
import type { Page } from 'playwright-core';

/** A task that takes longer keeps a key press or a frame waiting noticeably. */
const LONG_TASK_MS = 50;

/** Times are in microseconds: `ts` and `dur` by the clock, `tdur` on the processor. */
type TraceEvent = {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur?: number;
  tdur?: number;
  args?: { name?: string; data?: { type?: string } };
};

/** Judged by the time on the processor, which leaves out what other programs took meanwhile. */
export async function tasksDuring(page: Page, act: () => Promise<unknown>): Promise<string> {
  const tasks = tasksOf(await tracePage(page, act));
  const longest = (time: 'dur' | 'tdur') =>
    Math.round(tasks.reduce((most, task) => Math.max(most, task[time] ?? 0), 0) / 1000);
  const long = tasks.filter(({ tdur = 0 }) => tdur > LONG_TASK_MS * 1000).length;
  return `${long} over ${LONG_TASK_MS} ms; longest ${longest('tdur')} ms on the processor, ${longest('dur')} by the clock`;
}

/** Of all the page's tasks together, in milliseconds on the processor. */
export async function processorTimeDuring(page: Page, act: () => Promise<unknown>): Promise<number> {
  return processorMs(tasksOf(await tracePage(page, act)));
}

/**
 * What the page had to do between each key press and the frame that shows its character, in milliseconds on the processor.
 * Other work that lay between them counts too.
 */
export async function keyCostsDuring(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  const events = (await tracePage(page, act)).sort((a, b) => a.ts - b.ts);
  const tasks = tasksOf(events);
  const dispatched = (type: string) =>
    events.filter(({ name, args }) => name === 'EventDispatch' && args?.data?.type === type);
  const inputs = dispatched('input');
  return dispatched('keydown').flatMap((pressed) => {
    const typed = inputs.find(({ ts }) => ts > pressed.ts);
    const frame = typed && events.find(({ ts, name }) => ts > typed.ts && name === 'Commit');
    if (!frame) return [];
    return processorMs(tasks.filter(({ ts, dur = 0 }) => ts + dur > pressed.ts && ts < frame.ts));
  });
}

const tasksOf = (events: readonly TraceEvent[]) => events.filter(({ name }) => name === 'RunTask');

const processorMs = (tasks: readonly TraceEvent[]) =>
  tasks.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000;

/** What the page's main thread did. */
async function tracePage(page: Page, act: () => Promise<unknown>): Promise<TraceEvent[]> {
  const browser = page.context().browser();
  if (!browser) throw new Error('The page has no browser');
  const categories = ['-*', 'devtools.timeline', 'disabled-by-default-devtools.timeline'];
  await browser.startTracing(page, { categories });
  await act();
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid}/${tid}`;
  const pageThreads = new Set(
    traceEvents.filter(({ args }) => args?.name === 'CrRendererMain').map(threadOf),
  );
  const events = traceEvents.filter((event) => pageThreads.has(threadOf(event)));
  if (tasksOf(events).length === 0) throw new Error('The trace holds no task of the page');
  return events;
}
