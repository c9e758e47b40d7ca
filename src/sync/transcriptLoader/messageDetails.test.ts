/*
 * Reads full records by id through `loadSessionMessageDetails` and checks what comes back and how
 * many calls it takes. `openWithResults` writes two long tool results and adds `read`, which
 * reduces each record to its id and whether it contains the whole output. The tests then vary the
 * machine, the number of ids, the ledger and the answer.
 */
import { expect, test } from 'vitest';
import { openLoading, WINDOWS } from './loading.fixture';

const OUTPUT = 'x'.repeat(10_000);

/** Two long results, of which a window contains only the beginnings. */
function openWithResults(capabilities?: string[]) {
  const opened = openLoading({ capabilities });
  for (const id of ['r1', 'r2']) {
    opened.work(id, { type: 'tool-result', id, callId: id, output: OUTPUT });
  }
  const read = async (...ids: string[]) => {
    const records = await opened.loading.loadSessionMessageDetails('a', ids);
    return records.map((record) => `${record.id} ${JSON.stringify(record.content).includes(OUTPUT)}`);
  };
  return { ...opened, read };
}

test.each([
  ['a machine without windows', []],
  ['a machine with windows', WINDOWS],
])('%s gives the full records, the oldest first, however often they are read', async (_, capabilities) => {
  const { loading, read, shown } = openWithResults(capabilities);
  expect(await read('r2', 'r1', 'r2')).toEqual(['r1 true', 'r2 true']);
  await loading.loadVisibleSessionMessages('a');
  const before = shown();
  expect(await read('r1')).toEqual(['r1 true']);
  expect(await read('r2', 'r1')).toEqual(['r1 true', 'r2 true']);
  expect(await Promise.all([read('r2'), read('r2')])).toEqual([['r2 true'], ['r2 true']]);
  // Identity, not equality: reading details must leave the window untouched.
  expect(shown()).toBe(before);
});

test('at most 500 records are read, in several calls', async () => {
  const { loading, calls } = openWithResults();
  const ids = Array.from({ length: 600 }, (_, index) => `m${index}`);
  await loading.loadSessionMessageDetails('a', [...ids, ...ids]);
  // None of these ids exists; only the requests matter. The first 500 go out once each in their
  // order, 100 to a call on average.
  expect(calls().flatMap(({ params }) => params.messageIds)).toEqual(ids.slice(0, 500));
  expect(calls()).toHaveLength(5);
});

test('records of a ledger that is gone are not shown', async () => {
  const { loading, transcript, read } = openWithResults();
  await loading.loadVisibleSessionMessages('a');
  transcript.cutFrom('r2');
  // The cut spares `r1`, but it ends the ledger that the window came from, so even this record is
  // withheld.
  expect(await read('r1')).toEqual([]);
});

test('a refusal is passed on', async () => {
  const { read, hold, answer } = openWithResults();
  hold();
  // Attached before the answer arrives, so that the rejection finds a handler.
  const reading = expect(read('r1')).rejects.toThrow('Not today');
  await answer({ success: false, error: 'Not today' });
  await reading;
});
