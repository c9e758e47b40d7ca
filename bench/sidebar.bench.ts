/** The sidebar of a user with very many threads. */
import type { Page } from 'playwright-core';
import { findWobbas } from '@/components/wobba/desktop/findWobbas';
import { findThreads } from '@/components/wobba/threads/threadListModel';
import type { WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import { DESKTOP, startTestApp } from '../e2e/support/app';
import { openHome } from '../e2e/support/chatList';
import { drawingsDuring, watchDrawings } from '../e2e/support/drawings';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const THREADS = 2000;
const PERSONAS = 100;
const THREADS_OF_EACH = 200;
const KEYS = 15;

export const measurements: Measurement[] = [
  {
    name: `sidebar: ${THREADS.toLocaleString('en')} threads, one of them changes`,
    wanted: 'only its row draws',
    run: async () => {
      const app = await startTestApp();
      try {
        const { machine } = app.platform;
        const call = (method: string, params: Record<string, unknown>) =>
          machine.call({ scope: machine.id, method, params });
        // Creates the threads directly on the machine, one after the other and before the page
        // opens, so that the page finds all of them when it loads.
        for (let n = 0; n < THREADS; n++) {
          await call('wobba-task-create', { wobbaId: 'default', projectDir: '~' });
        }
        const page = await openHome(app, DESKTOP);
        // `tsx` wraps named functions in a call of this, also those that run in the page.
        await page.addInitScript('globalThis.__name = (named) => named');
        await watchDrawings(page);
        // An init script runs only in documents that load after it was added, so the page that is
        // already open has to load again.
        await page.reload();
        await page.getByTestId('thread-history').click();
        // The sixth row, as the index starts at 0.
        const row = rows(page).nth(5);
        await row.waitFor();
        // The row's test id is the prefix followed by the session's id, which the call below needs
        // to rename just this thread.
        const sessionId = (await row.getAttribute('data-testid'))?.replace('sidebar-row-', '');
        // The list keeps rendering further rows for a while.
        await page.waitForTimeout(5000);

        // Begins only after the list has settled, or its own further rows would count as drawn.
        // Two more seconds after the new name appears catch rows that draw late.
        const { threads } = await drawingsDuring(page, async () => {
          await call('set-session-name', { sessionId, name: 'Renamed' });
          await rows(page).getByText('Renamed').waitFor();
          await page.waitForTimeout(2000);
        });
        return [`${threads.size} of ${await rows(page).count()} rows drawn`];
      } finally {
        await app.close();
      }
    },
  },
  {
    name: `sidebar: a key in the search among ${PERSONAS} personas of ${THREADS_OF_EACH} threads`,
    wanted: LINEAR_GROWTH,
    run: async () => {
      // Both sizes are prepared, including their first search, before either is timed.
      const [act, fourfold] = [searchAmong(PERSONAS), searchAmong(4 * PERSONAS)];
      const time = await medianMs(KEYS, act);
      return [`${time.toFixed(2)} ms`, growthLine(time, await medianMs(KEYS, fourfold))];
    },
  },
];

/**
 * The lookahead leaves out rows whose test id ends in `-main`, and `sidebar-row-welcome`. A row
 * such as `sidebar-row-main-1` stays, since `-main` has to be at the end.
 */
const rows = (page: Page) =>
  page.getByTestId('wobba-sidebar').getByTestId(/^sidebar-row-(?!.*-main$|welcome$)/);

/** The first search reads all titles and folders, and the next ones only compare them. */
function searchAmong(count: number): () => unknown {
  // The persona's number is part of each thread id and folder, so none occurs twice. With 200
  // threads each, 100 personas have 20,000 threads and 400 have 80,000.
  const threadsOf = (persona: number) =>
    Array.from(
      { length: THREADS_OF_EACH },
      (_, n): WobbaThread => ({
        threadId: `${persona}-${n}`,
        title: `Task ${n} of the garden`,
        status: 'done',
        workdir: `/home/ann/code/app-${persona}-${n}`,
      }),
    );
  const wobbas = Array.from(
    { length: count },
    (_, n): WobbaRecord => ({
      id: `${n}`,
      name: `Persona ${n}`,
      isDefault: false,
      mainThreadId: `main-${n}`,
    }),
  );
  // The index equals the persona's id, so the threads of `0` are found under the key `'0'` below.
  const threadsByWobba = new Map(wobbas.map(({ id }, n) => [id, threadsOf(n)]));
  const known = { wobbas, threadsByWobba, touchedWorkspacesByWobba: new Map() };
  // The text `app-9` is in the folders of personas 9 and 90 to 99, eleven in either size. The
  // matches therefore stay the same, and only the threads to compare grow. The second search
  // covers the 200 threads of one persona, which is a constant share of the time.
  const press = () => [findWobbas(known, 'app-9'), findThreads(threadsByWobba.get('0') ?? [], 'app-9')];
  // Uses up the expensive first search here, so that the returned function measures a later key.
  // It works on the same records, so whatever the first search kept for them still applies.
  press();
  return press;
}
