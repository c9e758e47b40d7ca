/** Measures the duration of a page's tasks. */
import type { Page } from 'playwright-core';

/** A longer task noticeably delays a key press or a frame. */
const LONG_TASK_MS = 50;

/** Times are in microseconds: `ts` and `dur` in real time, `tdur` in processor time. */
type TraceEvent = {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur?: number;
  tdur?: number;
  args?: { name?: string; data?: { type?: string } };
};

/** Uses processor time, which excludes what other programs took meanwhile. */
export async function tasksDuring(page: Page, act: () => Promise<unknown>): Promise<string> {
  const tasks = tasksOf(await tracePage(page, act));
  const longest = (time: 'dur' | 'tdur') =>
    Math.round(tasks.reduce((most, task) => Math.max(most, task[time] ?? 0), 0) / 1000);
  const long = tasks.filter(({ tdur = 0 }) => tdur > LONG_TASK_MS * 1000).length;
  return `${long} over ${LONG_TASK_MS} ms; longest ${longest('tdur')} ms on the processor, ${longest('dur')} by the clock`;
}

/** The processor time of all the page's tasks, in milliseconds. */
export async function processorTimeDuring(page: Page, act: () => Promise<unknown>): Promise<number> {
  return processorMs(tasksOf(await tracePage(page, act)));
}

/**
 * The page's work between each key press and the frame that shows its character, in milliseconds of processor time.
 * Other work in between counts too.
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

/** Records the tasks of the page's main thread. */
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
