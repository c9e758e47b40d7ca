/** Instruments for a page that shows a chat: what React draws, and how long the page's tasks take. */
import type { Page } from 'playwright-core';

/** A task that takes longer keeps a key press or a frame waiting noticeably. */
const LONG_TASK_MS = 50;
const LIVE_ROW = '__live_tail_sentinel__';

type Fiber = {
  flags: number;
  child: Fiber | null;
  sibling: Fiber | null;
  alternate: Fiber | null;
  stateNode: unknown;
  memoizedProps: { markdown?: unknown; thread?: { threadId?: unknown } } | null;
};

type Drawings = {
  /**
   * For each commit, the places in which a component was drawn: a row's key, "list" around the rows, "composer", the "rail"
   * beside the conversation, or "page".
   */
  commits: string[][];
  /** How often something was drawn with each text as its markdown. */
  markdown: Map<string, number>;
  /** The ids of the threads whose rows were drawn. */
  threads: Set<unknown>;
};

declare global {
  var drawings: Drawings | undefined;
}

/** React tells its developer tools of every commit, in production too. It holds from the page's next load on. */
export async function watchDrawings(page: Page): Promise<void> {
  // `tsx` wraps named functions in a call of this, also those that run in the page.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.addInitScript(() => {
    const WAS_DRAWN = 1;
    const regions = new Map([
      ['chat-list', 'list'],
      ['composer-area', 'composer'],
      ['region-rightpanel', 'rail'],
    ]);
    const visit = (fiber: Fiber, around: string, places: Set<string>, texts: Set<string>) => {
      const { anchorKey, testid } = fiber.stateNode instanceof HTMLElement ? fiber.stateNode.dataset : {};
      const place = anchorKey ?? regions.get(testid ?? '') ?? around;
      if (fiber.flags & WAS_DRAWN) {
        places.add(place);
        const markdown = fiber.memoizedProps?.markdown;
        if (typeof markdown === 'string') texts.add(markdown);
        const threadId = fiber.memoizedProps?.thread?.threadId;
        if (threadId) drawings?.threads.add(threadId);
      }
      // Children that React did not look at still carry the marks of an earlier commit.
      if (fiber.child === fiber.alternate?.child) return;
      for (let child = fiber.child; child; child = child.sibling) visit(child, place, places, texts);
    };
    const onCommitFiberRoot = (_renderer: number, root: { current: Fiber }) => {
      if (!drawings) return;
      const [places, texts] = [new Set<string>(), new Set<string>()];
      visit(root.current, 'page', places, texts);
      drawings.commits.push([...places]);
      for (const text of texts) drawings.markdown.set(text, (drawings.markdown.get(text) ?? 0) + 1);
    };
    Object.assign(globalThis, {
      drawings: undefined,
      __REACT_DEVTOOLS_GLOBAL_HOOK__: { supportsFiber: true, inject: () => 1, onCommitFiberRoot },
    });
  });
}

export async function drawingsDuring(page: Page, act: () => Promise<unknown>) {
  await page.evaluate(() => {
    globalThis.drawings = { commits: [], markdown: new Map(), threads: new Set() };
  });
  await act();
  const { commits, markdown, threads } = await page.evaluate(() => {
    const seen = {
      commits: drawings?.commits ?? [],
      markdown: [...(drawings?.markdown ?? [])],
      threads: [...(drawings?.threads ?? [])],
    };
    globalThis.drawings = undefined;
    return seen;
  });
  const count = (counts: (place: string) => boolean) =>
    commits.filter((places) => places.some(counts)).length;
  return {
    ofLiveRow: count((place) => place === LIVE_ROW),
    ofRestOfList: count((place) => ![LIVE_ROW, 'composer', 'rail', 'page'].includes(place)),
    ofComposer: count((place) => place === 'composer'),
    ofRail: count((place) => place === 'rail'),
    ofRestOfPage: count((place) => place === 'page'),
    markdown: new Map(markdown),
    threads: new Set(threads),
  };
}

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
