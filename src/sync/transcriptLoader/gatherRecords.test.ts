/*
 * Checks how a page is gathered over several requests: how the limits grow, how the pages are
 * joined when rows are written in between, and when gathering stops. The fixture's machine answers
 * from the records that a test has written, and `gather` returns the limits it was asked for along
 * with the result.
 */
import { expect, test } from 'vitest';
import { log } from '@/utils/debugLog';
import type { RpcParams } from '../socket/localHost';
import { OpenPageProjector } from '../transcript/records/openPageProjector';
import { type Gathering, gatherTranscriptPage, nextPageLimit } from './gatherRecords';
import { openLoading } from './loading.fixture';
import { askForTranscript, type TranscriptAnswer } from './transcriptAnswers';

/** Gathers what the machine of the fixture has; `meanwhile` runs before each of its answers. */
async function gather(target: number | undefined, meanwhile = () => {}, owns = () => true) {
  const limits: unknown[] = [];
  const ask = async (params: RpcParams): Promise<TranscriptAnswer> => {
    limits.push(params.limit);
    meanwhile();
    return askForTranscript('m', params);
  };
  const request = {
    sessionId: 'a',
    limit: 50,
    offset: 0,
    seam: null,
    visibleBubbleTarget: target,
    resident: [],
  };
  const gathered = await gatherTranscriptPage({ ...request, ask, owns, projector: new OpenPageProjector() });
  return { gathered, limits };
}

const idsOf = (gathered: Gathering) =>
  typeof gathered === 'string' ? gathered : gathered.rows.map(({ id }) => id);

test('records that show nothing are gathered in growing steps, up to a limit', async () => {
  const { work } = openLoading();
  for (let number = 0; number < 3000; number++) work(`w${number}`, { type: 'task_started', id: 't' });
  const { gathered, limits } = await gather(50);
  // The growing limit doubles from 50 to 800, and each later request adds one row for the seam,
  // though never beyond 800. The new rows are thus 50, 100, 200, 400, 799 and 799, which makes
  // 2348.
  expect(limits).toEqual([50, 101, 201, 401, 800, 800]);
  expect(idsOf(gathered)).toHaveLength(2348);
  expect(log.getLogs().at(-1)).toContain('stopping at 2348 raw rows');
});

test('records that are written between two requests are missed by none and none comes twice', async () => {
  const { say } = openLoading();
  for (let number = 1; number <= 120; number++) say(`m${number}`);
  let requestCount = 0;
  const { gathered } = await gather(110, () => {
    requestCount += 1;
    // The first answer ends with m71 at offset 49. This write moves it to 50, so the second
    // request, which starts at 49, skips m72, finds the seam m71 and goes on with m70.
    if (requestCount === 2) say('new');
  });
  expect(idsOf(gathered)).toEqual(Array.from({ length: 120 }, (_, index) => `m${120 - index}`));
});

test.each([
  ['without a target one request is enough', undefined, [50]],
  ['a transcript that ends sooner than its target is taken as it is', 500, [50, 101, 201]],
])('%s', async (_, target, expected) => {
  const { say } = openLoading();
  for (let number = 0; number < 160; number++) say(`m${number}`);
  expect((await gather(target)).limits).toEqual(expected);
});

test('a superseded load sends no further requests', async () => {
  const { say } = openLoading();
  for (let number = 0; number < 160; number++) say(`m${number}`);
  // Ownership is checked once an answer is there, so the first request is still sent.
  expect(await gather(500, undefined, () => false)).toEqual({ gathered: 'superseded', limits: [50] });
});

test.each([
  ['the counted bubbles show how many records are missing', { rows: 400, bubbles: 10, target: 50 }, 800],
  ['the limit grows by itself where they were not counted', { rows: 400, bubbles: 0, target: 50 }, 100],
  ['a few missing bubbles don’t make it shrink', { rows: 60, bubbles: 49, target: 50 }, 100],
  ['half of the expected records are requested', { rows: 400, bubbles: 25, target: 50 }, 200],
])('%s', (_, count, limit) => {
  expect(nextPageLimit(100, count)).toBe(limit);
});
