import { expect, test } from 'vitest';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openLoading } from './loading.fixture';

/** A long transcript is open, its older messages are on their way, and so many live ones come. */
async function openGrowing(liveMessages: number) {
  const opened = openLoading({ rows: 2000 });
  const { loading, transcript, say, hold } = opened;
  await loading.loadVisibleSessionMessages('a');
  const before = { ...opened.shown(), first: opened.span()[0] };
  hold();
  const older = loading.loadOlderMessages('a');
  await settled();
  for (let number = 0; number < liveMessages; number++) {
    const prevSeq = transcript.headSeq;
    const entry = say(`m${number}`) ?? expect.fail('the row is new');
    void loading.transcriptSyncRunner.dispatch('a', { kind: 'live-append', ledgerEpoch: 1, entry, prevSeq });
  }
  return { ...opened, before, older };
}

test('live messages do not disturb the loading of older ones', async () => {
  const { before, older, answer, shown, span } = await openGrowing(1);
  const { nextBeforeSeq } = before;
  expect(shown().messages.at(-1)?.realID).toBe('m0');
  expect(shown()).toMatchObject({ isLoadingOlder: true, hasOlderMessages: true, nextBeforeSeq });
  await answer();
  expect(await older).toBe(true);
  expect(span()[0]).toBeLessThan(before.first);
});

test('older messages are dropped when the window has lost those that they join', async () => {
  const { loading, machine, older, answer, shown, span } = await openGrowing(150);
  const cut = span();
  await answer();
  expect([await older, span(), shown().isLoadingOlder]).toEqual([false, cut, false]);
  machine.answersAtOnce = true;
  await loading.loadOlderMessages('a');
  expect(span()[0]).toBeLessThan(cut[0]);
});

test('the cursor follows what the window contains, not what its machine has', async () => {
  const { loading, say, hold, answer, texts } = openLoading();
  say('m1');
  await loading.loadVisibleSessionMessages('a');
  hold();
  const [next] = [say('m2'), say('m3'), say('m4')];
  loading.onSessionDirtyHint('a', { rev: 4 });
  await settled();
  await answer({ messages: [next], hasMoreNewer: true });
  expect(loading.transcriptCursor.state('a').cursor).toBe(2);
  await answer();
  expect([loading.transcriptCursor.state('a').cursor, texts()]).toEqual([4, ['m1', 'm2', 'm3', 'm4']]);
});
