/** Counts the components that React renders in a page. */
import type { Page } from 'playwright-core';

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
   * For each commit, the places in which a component was rendered: a row's key, "list" around the rows, "composer", the
   * "rail" beside the conversation, or "page".
   */
  commits: string[][];
  /** For each text, how often a component was rendered with it as its markdown. */
  markdown: Map<string, number>;
  /** The ids of the threads whose rows were rendered. */
  threads: Set<unknown>;
};

declare global {
  var drawings: Drawings | undefined;
}

/**
 * Records the commits that React reports to its developer tools, in production too. Takes effect when the page is
 * loaded next.
 */
export async function watchDrawings(page: Page): Promise<void> {
  // `tsx` wraps named functions in a call of this function, including those that run in the page.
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
      // Children that React has skipped still have the flags of an earlier commit.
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
