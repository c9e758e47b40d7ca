/** Whole transcripts, opened and paged, by both ways of reading them. */
import { describe, expect, test } from 'vitest';
import { storage } from '../store/storage';
import { normalizedOf, parsedChronological } from '../transcript/records/persistedRows';
import { openLoading, WINDOWS } from './loading.fixture';

describe.each([
  ['by windows', WINDOWS],
  ['by pages', []],
])('a transcript read %s', (_, capabilities) => {
  test('is shown without a gap from its newest message back to its first', async () => {
    const { loading, shown, span } = openLoading({ capabilities, rows: 2000 });
    await loading.loadVisibleSessionMessages('a');
    const [opened, newest] = span();
    let [first, last] = [opened, newest];
    while (shown().hasOlderMessages) {
      expect(await loading.loadOlderMessages('a')).toBe(true);
      const [nextFirst, nextLast] = span();
      expect(nextFirst).toBeLessThan(first);
      expect(nextLast).toBeGreaterThanOrEqual(first);
      [first, last] = [nextFirst, nextLast];
    }
    expect(first).toBe(0);
    expect(last).toBeLessThan(newest);
    expect(await loading.loadLatestMessages('a')).toBe(true);
    expect(span()).toEqual([opened, newest]);
  });

  test('goes on from the message that the user was led to', async () => {
    const { loading, shown, span, say } = openLoading({
      capabilities: [...capabilities, 'session-message-anchor.v1'],
      rows: 2000,
    });
    await loading.loadVisibleSessionMessages('a');
    await loading.loadMessagesAround('a', 'a-695');
    const [first, last] = span();
    const live = say('live') ?? expect.fail('the row is new');
    storage.getState().upsertSessionMessages('a', normalizedOf(parsedChronological([live], 'oldest-first')));
    expect([span(), shown().hasNewerMessages]).toEqual([[first, last], true]);
    await loading.loadOlderMessages('a');
    expect(span()[0]).toBeLessThan(first);
    expect(span()[1]).toBeLessThanOrEqual(last);
    await loading.loadLatestMessages('a');
    expect(shown().messages.at(-1)?.realID).toBe('live');
  });

  test.each([0, 300])('gives back what a growing window has lost, after %i older records', async (rows) => {
    const { loading, shown, span, say, transcript } = openLoading({ capabilities, rows });
    say('first');
    await loading.loadVisibleSessionMessages('a');
    expect(shown().hasOlderMessages).toBe(rows > 0);
    for (let number = 0; number < 200; number++) {
      const prevSeq = transcript.headSeq;
      const entry = say(`m${number}`) ?? expect.fail('the row is new');
      if (capabilities.length > 0) {
        void loading.transcriptSyncRunner.dispatch('a', {
          kind: 'live-append',
          ledgerEpoch: 1,
          entry,
          prevSeq,
        });
      } else {
        const records = normalizedOf(parsedChronological([entry], 'oldest-first'));
        storage.getState().upsertSessionMessages('a', records);
      }
    }
    let [first] = span();
    expect(first).toBeGreaterThan(0);
    while (shown().hasOlderMessages) {
      expect(await loading.loadOlderMessages('a')).toBe(true);
      const [nextFirst] = span();
      expect(nextFirst).toBeLessThan(first);
      first = nextFirst;
    }
    expect(first).toBe(0);
  });
});
