/*
 * Checks the queue with a fake host that takes a position and then waits until the test answers.
 * `resize` changes the element's bounds and measures at once, `sent` notes the width of each
 * command, and `hostAnswers` resolves the latest one, so the queue goes on to what is waiting.
 */
import { expect, test } from 'vitest';
import { createPanePushQueue } from './panePushQueue';

function setUp() {
  const bounds = { left: 800, top: 0, width: 460, height: 700 };
  const element = { isConnected: true, getBoundingClientRect: () => ({ ...bounds }) };
  const pane = { sessionId: 'one', clearCount: 0 };
  const sent: number[] = [];
  let answer = () => {};
  const queue = createPanePushQueue({
    element: () => element,
    sessionId: () => pane.sessionId,
    clearCount: () => pane.clearCount,
    send: ({ cssW }) => {
      sent.push(cssW);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
  });
  const resize = (width: number) => {
    bounds.width = width;
    return queue.measure();
  };
  // Resolving schedules the queue's loop before the awaiting test, so after `await hostAnswers()`
  // the next command is already in `sent`.
  return { queue, bounds, element, pane, sent, resize, hostAnswers: async () => answer() };
}

test('only the last position measured during a command is sent', async () => {
  const { sent, resize, hostAnswers } = setUp();
  // 460 goes out during the first call. The 140 calls after it overwrite one waiting position,
  // which ends at 600.
  for (let width = 460; width <= 600; width++) resize(width);
  expect(sent).toEqual([460]);
  await hostAnswers();
  expect(sent).toEqual([460, 600]);
});

test('the same position is sent again only if it is forced, or if the host has discarded it', async () => {
  const { queue, pane, sent, hostAnswers } = setUp();
  // The first step sends, the second finds the same position, the third raises the count and sends
  // again, and the fourth finds that count already seen.
  for (const step of [() => {}, () => {}, () => pane.clearCount++, () => {}]) {
    step();
    queue.measure();
    await hostAnswers();
  }
  expect(sent).toHaveLength(2);
  queue.measure(true);
  expect(sent).toHaveLength(3);
});

test.each<[string, (parts: ReturnType<typeof setUp>) => unknown]>([
  ['the session changed', ({ pane }) => Object.assign(pane, { sessionId: 'two' })],
  ['the element left the page', ({ element }) => Object.assign(element, { isConnected: false })],
  ['the element moved', ({ bounds }) => Object.assign(bounds, { left: 700 })],
  ['the pane closed', ({ queue }) => queue.invalidate()],
])(
  'a position that was waiting while %s is dropped, and sent when it is measured again',
  async (_, change) => {
    const parts = setUp();
    parts.resize(460);
    parts.resize(500);
    // Here 460 is under way and 500 is waiting.
    change(parts);
    await parts.hostAnswers();
    expect(parts.sent).toEqual([460]);

    // Measuring 500 again sends it only because dropping it also cleared the remembered position.
    Object.assign(parts.bounds, { left: 800 });
    parts.element.isConnected = true;
    parts.queue.measure();
    expect(parts.sent).toEqual([460, 500]);
  },
);

test('an element without a size is not measured', () => {
  const { sent, resize } = setUp();
  expect(resize(0.5)).toBe(false);
  expect(sent).toEqual([]);
});
