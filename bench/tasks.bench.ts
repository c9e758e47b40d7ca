/** The cost of each change of a persona's work items for the views that show them. */
import { buildTaskList } from '@/sync/tasks/taskList';
import { buildProgressModel } from '@/sync/tasks/workItemProgress';
import { parseWobbaWorkItems } from '@/sync/tasks/workItemRecords';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 51;

/**
 * Builds the data once and times only the two builders. Every item brings five threads and two
 * cards, and the loose ones come on top: 200 items and 500 loose give 1,500 threads and 900 cards.
 */
async function buildMs(items: number, unlinked: number): Promise<number> {
  const rows = <Row>(count: number, row: (index: number) => Row) =>
    Array.from({ length: count }, (_, index) => row(index));
  // A linked thread's id has a hyphen, as in `3-2`, and a loose one's has none, so the two kinds
  // never collide. The loose threads spread over twenty directories.
  const thread = (threadId: string, index: number) => ({
    threadId,
    state: 'running',
    createdAtMs: index,
    workdir: `/home/ann/code/project-${index % 20}`,
  });
  const data = parseWobbaWorkItems({
    wobbaId: 'w',
    items: rows(items, (item) => ({
      todoId: `${item}`,
      wobbaId: 'w',
      threads: rows(5, (index) => thread(`${item}-${index}`, index)),
      cards: rows(2, (index) => ({ cardId: `${item}-${index}`, open: true })),
    })),
    unlinked: {
      threads: rows(unlinked, (index) => thread(`${index}`, index)),
      cards: rows(unlinked, (index) => ({ cardId: `${index}`, threadId: `${index}`, open: true })),
    },
  });
  // Without data there would be nothing to measure, so the run fails here.
  if (!data) throw new Error('unreadable work items');
  return medianMs(ROUNDS, () => {
    buildTaskList(data, { homeDir: '/home/ann' });
    buildProgressModel(data, 0);
  });
}

export const measurements: Measurement[] = [
  {
    name: 'tasks and progress of 200 items and 500 loose threads',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = await buildMs(200, 500);
      // The second run has four times the items and four times the loose threads, so the growth
      // compares like with like.
      return [`${time.toFixed(2)} ms`, growthLine(time, await buildMs(800, 2_000))];
    },
  },
];
