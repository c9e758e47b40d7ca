/*
 * Checks how an open transcript catches up with its machine: over several slices, after messages
 * were removed, and after an answer without rows. Each test opens a transcript of two messages, so
 * its cursor starts at 2, and then changes the ledger or answers by hand. `settled` lets the
 * requests that this causes run.
 */
import { afterEach, expect, test } from 'vitest';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openLoading } from './loading.fixture';

const CURSOR_ONLY = ['transcript-cursor.v1'];

/** Somebody looks at a transcript of two messages. */
async function openLive(capabilities?: string[]) {
  const opened = openLoading({ capabilities });
  opened.say('m1');
  opened.say('m2');
  await opened.loading.loadVisibleSessionMessages('a');
  addLiveSubscriber('a');
  return opened;
}

afterEach(() => removeLiveSubscriber('a'));

test.each([
  ['windows', undefined],
  ['pages', CURSOR_ONLY],
])('a transcript read by %s catches up slice by slice', async (_, capabilities) => {
  const { loading, say, calls, shown, span } = await openLive(capabilities);
  for (let number = 3; number <= 120; number++) say(`m${number}`);
  loading.onSessionDirtyHint('a', { rev: 120 });
  await settled();
  expect([span()[1], shown().messages.length, loading.transcriptCursor.state('a').cursor]).toEqual([
    119, 120, 120,
  ]);
  // The opening request is left out. By pages, a slice ends 50 rows after its start, and the next
  // begins there: 2, 52, 102.
  expect(
    calls()
      .slice(1)
      .map(({ params }) => params.afterSeq),
  ).toEqual(capabilities ? [2, 52, 102] : [2]);
});

test('messages that were taken out of a transcript vanish', async () => {
  const { loading, transcript, texts } = await openLive();
  transcript.cutFrom('m2');
  loading.transcriptCursor.catchUp('a');
  await settled();
  expect(texts()).toEqual(['m1']);
});

test('an empty slice does not make the cursor pass over what follows', async () => {
  const { loading, say, hold, answer, texts } = await openLive(CURSOR_ONLY);
  say('m3');
  hold();
  loading.transcriptCursor.hint('a', 3);
  await settled();
  // Without rows the pull reports no revision, so the cursor stays at 2 and asks again; the next
  // `answer` is for that request.
  await answer({ messages: [], hasMoreNewer: true });
  expect(loading.transcriptCursor.state('a').cursor).toBe(2);
  await answer();
  expect(texts()).toEqual(['m1', 'm2', 'm3']);
});
