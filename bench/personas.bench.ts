/** The computations for a persona's rows and lines that are repeated all the time while it is working. */

import { nextWobbaProgress } from '@/sync/personas/activity/progressLine';
import { humanizeIds } from '@/sync/personas/activity/readableIds';
import { stepsFromMessages } from '@/sync/personas/activity/threadActivity';
import { wobbaPlainText } from '@/sync/personas/texts/replyText';
import { threadTitleFromText } from '@/sync/personas/texts/threadTitle';
import { mayChangeThreads } from '@/sync/personas/wobbaRecords';
import { extractTouchedWorkspacesFromMessages } from '@/sync/personas/workspaces/touchedWorkspaces';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 15;

/** `prepare` creates the input for a size, and returns the function that is measured once it has warmed up. */
async function growth(size: number, prepare: (size: number) => () => unknown) {
  // Both inputs exist before anything is timed. The second preparation may reset shared state,
  // such as the store, so each returned function must hold on to its own input.
  const [act, fourfold] = [prepare(size), prepare(4 * size)];
  // Running both sizes in turn lets the engine optimize the code for both before the clock starts.
  // Otherwise the size measured first would bear that cost, and the ratio would look too good.
  for (let round = 0; round < ROUNDS; round++) {
    act();
    fourfold();
  }
  const time = await medianMs(ROUNDS, act);
  return [`${time.toFixed(2)} ms`, growthLine(time, await medianMs(ROUNDS, fourfold))];
}

/**
 * Resets the global store first, so that sessions of an earlier size don't stay in it, and reads
 * the state anew after the sessions were applied.
 */
function sessionsOf(count: number) {
  storage.setState(storage.getInitialState());
  storage
    .getState()
    .applySessions(Array.from({ length: count }, (_, n) => sessionRow({ id: `session-${n}` })));
  return storage.getState().sessions;
}

/**
 * Pads the number to twelve digits, so 12 ends in `000000000012` and every id has the usual 36
 * characters.
 */
const uuid = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;

export const measurements: Measurement[] = [
  {
    name: 'a change among 500 sessions, seen by 30 pollers of threads',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth(500, (count) => {
        const before = sessionsOf(count);
        // Replaces one of the existing sessions by an unread one. The number of sessions stays the
        // same, so the comparison can't end at a differing count.
        storage.getState().applySessions([sessionRow({ id: 'session-0', unread: true })]);
        const after = storage.getState().sessions;
        return () => {
          for (let poller = 0; poller < 30; poller++) mayChangeThreads(before, after);
        };
      }),
  },
  {
    name: 'step line of a short turn behind 5,000 messages, 1,000 times',
    wanted: 'about × 1',
    run: () =>
      growth(5000, (count) => {
        const past = Array.from({ length: count }, (_, n) => toolCall(`past-${n}`));
        // The user's text begins a new turn with a single running step. Only the past before it
        // grows with the size, so a time that grows as well shows that the past is read too.
        const items: DisplayMessage[] = [...past, userText('now'), toolCall('step', { state: 'running' })];
        return () => {
          // Passes no earlier progress, so that no call profits from the result of the one before.
          for (let n = 0; n < 1000; n++) nextWobbaProgress(null, items);
        };
      }),
  },
  {
    name: '200 notes with ids, 500 of which have names',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth(500, (count) => {
        const threads = Array.from({ length: count }, (_, n) => ({ threadId: uuid(n), title: `Task ${n}` }));
        const names = new Map(threads.map(({ threadId, title }) => [threadId, title]));
        // Each note has six ids: one with a name and one without, three times each. Names exist
        // for 0 to 499, or to 1,999 in the larger run, while the unnamed ids begin at 9,999. The
        // notes are therefore the same in both sizes, and only the names grow.
        const notes = Array.from({ length: 200 }, (_, n) =>
          `The thread ${uuid(n)} waits for ${uuid(n + 9999)}. `.repeat(3),
        );
        return () => notes.map((note) => humanizeIds(note, names));
      }),
  },
  {
    name: 'a reply and a title of 200,000 characters without a blank',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth(200_000, (length) => {
        // The piece has 7 characters, and `repeat` drops the fraction: 28,571 pieces make 199,997
        // characters. It mixes the signs of paths, links and code without ever offering a blank to
        // stop at.
        const data = '/a.b(`x'.repeat(length / 7);
        return () => wobbaPlainText(data) + threadTitleFromText(data);
      }),
  },
  {
    name: 'steps and folders of a conversation with 5,000 tool calls, one of them new',
    wanted: LINEAR_GROWTH,
    run: () =>
      growth(5000, (count) => {
        // Spreads the files over 50 folders at any size: number 50 is in `app-0` again. Each
        // result is 900 characters long.
        const write = (n: number) =>
          toolCall(`write-${n}`, {
            name: 'write',
            input: { file_path: `/home/ann/code/app-${n % 50}/src/${n}.ts` },
            result: 'Written.\n'.repeat(100),
          });
        const past = Array.from({ length: count }, (_, n) => write(n));
        return () => {
          // The past messages remain the same objects from call to call, and only the last one is
          // new, as when a tool call arrives. The warm-up has already gone through the past, so
          // the timed rounds show the cost of a repeated computation.
          const messages = [...past, write(count)];
          return [stepsFromMessages(messages), extractTouchedWorkspacesFromMessages(messages)];
        };
      }),
  },
];
