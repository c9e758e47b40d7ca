/*
 * Checks the ledger of a session, the three ways of reading it, and the ready-made conversation
 * that can form its first part. Rows go through `Transcript` into a store in memory, and the read
 * functions return them with the newest first. A second `Transcript` on the same store stands for
 * a restart, so whatever it knows must have been stored. The expected numbers follow from two
 * rules: sequence numbers start at 1 and are not reused, and a cut raises the epoch by one.
 */
import { describe, expect, it } from 'vitest';
import { memoryStore } from '../testMachine';
import { readNewer, readPage, readWindow } from './reads';
import { readyConversation } from './readyConversation';
import { agentRecord, type TranscriptRow } from './rows';
import { Transcript } from './transcript';

/**
 * A fixed time that every append uses, so the ledger itself has to put the rows of one moment in
 * order.
 */
const NOW = Date.UTC(2030, 0, 1);

const ids = (rows: TranscriptRow[]) => rows.map((row) => row.id);
/**
 * The id is also the text, so a test names a row once.
 */
const word = (id: string) => ({ id, role: 'user' as const, text: id });

/**
 * Without ready-made rows, so the first name gets sequence number 1, the second 2, and so on. The
 * store is returned for tests that open it again.
 */
function written(...names: string[]) {
  const store = memoryStore();
  const transcript = new Transcript(store, 's', null);
  for (const name of names) transcript.append(word(name), NOW);
  return { store, transcript };
}

const ready = (count = 2000) => readyConversation('long', count, NOW);

describe('the ledger', () => {
  it('writes each id once, with rising sequence numbers, also after a restart', () => {
    const { store, transcript } = written('a', 'b');
    // A repeated id writes nothing and uses up no number, which is why `c` gets 3 below.
    expect(transcript.append(word('a'), NOW)).toBeNull();
    const again = new Transcript(store, 's', null);
    expect(again.append(word('b'), NOW)).toBeNull();
    expect(again.append(word('c'), NOW)).toMatchObject({ seq: 3 });
    const rows = readPage(again, {}).messages.reverse();
    expect(ids(rows)).toEqual(['a', 'b', 'c']);
    // All three were written at `NOW`. The ledger moves each at least a millisecond past the one
    // before, also across the restart.
    expect(new Set(rows.map((row) => row.createdAt)).size).toBe(3);
  });

  it('begins a new epoch when it is cut and never gives a sequence number twice', () => {
    const store = memoryStore();
    const transcript = new Transcript(store, 's', ready());
    transcript.append(word('a'), NOW);
    // The ready-made ids count from 1, so `long-1500` is at index 1499. Of 2001 rows, 1499 remain
    // and 502 go, the appended `a` among them.
    expect(transcript.cutFrom('long-1500')).toBe(502);
    transcript.append(word('b'), NOW);
    // The second ledger is given all 2000 ready-made rows again, and must learn from the stored
    // rewrite that only 1499 still count. With `b` that makes 1500 rows. The number 2001 belonged
    // to `a`, so `b` has 2002.
    for (const ledger of [transcript, new Transcript(store, 's', ready())]) {
      expect(ledger).toMatchObject({ epoch: 2, count: 1500, headSeq: 2002 });
      expect(ledger.indexOf('long-1500')).toBe(-1);
    }
  });
});

describe('windows', () => {
  it('contain a number of bubbles, and continue below the lowest sequence number until there are no older rows', () => {
    const transcript = new Transcript(memoryStore(), 's', ready());
    transcript.append(word('mine'), NOW);
    const seen: number[] = [];
    let beforeSeq: number | undefined;
    do {
      const window = readWindow(transcript, { targetUnits: 50, beforeSeq, expectedEpoch: 1 });
      expect(window.headSeq).toBe(2001);
      seen.push(...window.messages.map((row) => row.seq));
      // A window without older rows returns null here, which ends the loop.
      beforeSeq = window.nextBeforeSeq ?? undefined;
    } while (beforeSeq !== undefined);
    // Each number from 2001 down to 1 exactly once: neighbouring windows neither overlap nor leave
    // a gap.
    expect(seen).toEqual(Array.from({ length: 2001 }, (_, index) => 2001 - index));
  });

  it('end at their byte budget but contain at least one row', () => {
    const { transcript } = written();
    for (const id of ['a', 'b', 'c']) transcript.append({ ...word(id), text: 'x'.repeat(1000) }, NOW);
    // Two rows of 1000 characters fit into 2500 bytes, and a third would not. A budget of 10 is
    // too small for any row, but an empty window would keep a client from ever getting further.
    expect(ids(readWindow(transcript, { byteBudget: 2500 }).messages)).toEqual(['c', 'b']);
    expect(ids(readWindow(transcript, { byteBudget: 10 }).messages)).toEqual(['c']);
  });

  it('contain only the beginning of a long tool output', () => {
    const { transcript } = written();
    const result = agentRecord({ type: 'tool-result', callId: 'call', id: 'r', output: 'x'.repeat(100_000) });
    transcript.append({ id: 'r', role: 'assistant', text: result }, NOW);
    // The output is cut to 4096 characters, and the record around it fits in the rest. A page
    // returns the stored text in full.
    expect(readWindow(transcript, {}).messages[0]?.text.length).toBeLessThan(5000);
    expect(readPage(transcript, {}).messages[0]?.text).toBe(result);
  });

  it('start again for a client with another epoch', () => {
    const { transcript } = written('a', 'b', 'c');
    transcript.cutFrom('b');
    // Only `a` is left after the cut. By position alone, nothing lies below 1 or above 3, so both
    // clients get `a` only because their epoch is out of date.
    const fresh = { epochReset: true, ledgerEpoch: 2, headSeq: 1 };
    const older = readWindow(transcript, { beforeSeq: 1, expectedEpoch: 1 });
    const newer = readNewer(transcript, { afterSeq: 3, expectedEpoch: 1 });
    expect(older).toMatchObject(fresh);
    expect(newer).toMatchObject({ ...fresh, reset: true });
    expect([ids(older.messages), ids(newer.messages)]).toEqual([['a'], ['a']]);
  });
});

it('resets a client that knows no epochs when the row at its position was taken out', () => {
  const { transcript } = written('a', 'b');
  transcript.cutFrom('b');
  transcript.append(word('c'), NOW);
  // `b` had number 2, and `c` got 3. A client at 2 has a row that no longer exists, while 1 and 3
  // still belong to rows and 0 lies before the first.
  expect([0, 1, 2, 3].filter((afterSeq) => readNewer(transcript, { afterSeq }).reset)).toEqual([2]);
});

it('returns newer rows slice by slice', () => {
  const { transcript } = written('a', 'b', 'c', 'd');
  const first = readNewer(transcript, { afterSeq: 1, limit: 2 });
  // The slice takes the oldest of the newer rows, so that the next one can continue after 3, but
  // lists them newest first. `rev` is already 4, beyond the end of the slice.
  expect([ids(first.messages), first.hasMoreNewer, first.rev]).toEqual([['c', 'b'], true, 4]);
  const last = readNewer(transcript, { afterSeq: 3, limit: 2 });
  expect([ids(last.messages), last.hasMoreNewer]).toEqual([['d'], false]);
});

it('returns pages by offset, and around a message', () => {
  const { transcript } = written('a', 'b', 'c', 'd', 'e');
  // The offset counts from the newest row: `e` and `d` are skipped, and `a` is still to come.
  const older = readPage(transcript, { limit: 2, offset: 2 });
  expect([ids(older.messages), older.hasMore]).toEqual([['c', 'b'], true]);
  const around = readPage(transcript, { limit: 2, aroundMessageId: 'b' });
  expect(around).toMatchObject({
    targetFound: true,
    offset: 2,
    nextOffset: 4,
    hasNewer: true,
    hasMore: true,
  });
  expect(ids(around.messages)).toContain('b');
  expect(readPage(transcript, { aroundMessageId: 'gone' })).toMatchObject({
    targetFound: false,
    hasNewer: false,
  });
});

it('computes the same long conversation each time, row by row', () => {
  const [one, other] = [ready(), ready()];
  let time = 0;
  const calls = new Set<string>();
  for (let index = 0; index < one.count; index += 1) {
    const row = one.row(index);
    expect(row).toEqual(other.row(index));
    expect(one.indexOf(row.id)).toBe(index);
    expect(row.createdAt).toBeGreaterThan(time);
    time = row.createdAt;
    // Rows of the user, plain answers and lists of blocks are not JSON. They get an empty object,
    // which has no type and so passes both checks.
    const item = row.text.startsWith('{') ? JSON.parse(row.text).content.data : {};
    if (item.type === 'tool-call') calls.add(item.callId);
    // The set holds only calls from earlier rows, so a result that came before its call would fail
    // here.
    if (item.type === 'tool-result') expect(calls).toContain(item.callId);
  }
  // Leaves room for rows that are appended at `NOW` to come after the ready-made ones.
  expect(time).toBeLessThan(NOW);
});
