/*
 * Subscribers and pins are counted per session in module state that all tests share, so each test
 * has to mind what it leaves behind. Listeners hear only of the first and the last subscriber.
 */
import { expect, test } from 'vitest';
import {
  addLiveSubscriber,
  currentLiveSubscriberSessionIds,
  currentPinnedTranscriptSessionIds,
  hasLiveSubscriber,
  hasTranscriptMemoryPin,
  onLiveSubscriberOpened,
  onLiveSubscriptionChange,
  pinTranscriptMemory,
  removeLiveSubscriber,
  unpinTranscriptMemory,
} from './liveSubscription';

test('a session is live from its first subscriber to its last, and the listeners are called for both in order', () => {
  const events: string[] = [];
  const ends = [
    onLiveSubscriberOpened((id) => events.push(`opened ${id}`)),
    onLiveSubscriptionChange(() => {
      // A listener that throws must not keep the later ones from being called.
      throw new Error('broken');
    }),
    onLiveSubscriptionChange((id, live) => events.push(`${id} ${live} ${hasLiveSubscriber(id)}`)),
  ];

  // Neither an empty id nor a removal without a subscriber changes a count, so nobody is told.
  addLiveSubscriber('');
  removeLiveSubscriber('a');
  expect(events).toEqual([]);

  addLiveSubscriber('a');
  addLiveSubscriber('a');
  addLiveSubscriber('b');
  removeLiveSubscriber('a');
  expect(events).toEqual(['a true true', 'opened a', 'b true true', 'opened b']);

  removeLiveSubscriber('a');
  expect(events.at(-1)).toBe('a false false');
  for (const end of ends) end();
  addLiveSubscriber('a');
  expect(events).toHaveLength(5);
  // The session `a` was removed and added again, so it now comes after `b`.
  expect(currentLiveSubscriberSessionIds()).toEqual(['b', 'a']);
});

test('a pin holds as long as one view needs it', () => {
  pinTranscriptMemory('p');
  pinTranscriptMemory('p');
  unpinTranscriptMemory('p');
  expect(hasTranscriptMemoryPin('p')).toBe(true);
  unpinTranscriptMemory('p');
  // One unpin too many does nothing: the count never falls below zero.
  unpinTranscriptMemory('p');
  expect(currentPinnedTranscriptSessionIds()).toEqual([]);
});
