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

test('a session is live from its first subscriber to its last, and each listener hears of both in turn', () => {
  const heard: string[] = [];
  const ends = [
    onLiveSubscriberOpened((id) => heard.push(`opened ${id}`)),
    onLiveSubscriptionChange(() => {
      throw new Error('broken');
    }),
    onLiveSubscriptionChange((id, live) => heard.push(`${id} ${live} ${hasLiveSubscriber(id)}`)),
  ];

  addLiveSubscriber('');
  removeLiveSubscriber('a');
  expect(heard).toEqual([]);

  addLiveSubscriber('a');
  addLiveSubscriber('a');
  addLiveSubscriber('b');
  removeLiveSubscriber('a');
  expect(heard).toEqual(['a true true', 'opened a', 'b true true', 'opened b']);

  removeLiveSubscriber('a');
  expect(heard.at(-1)).toBe('a false false');
  for (const end of ends) end();
  addLiveSubscriber('a');
  expect(heard).toHaveLength(5);
  expect(currentLiveSubscriberSessionIds()).toEqual(['b', 'a']);
});

test('a pin holds as long as one view needs it', () => {
  pinTranscriptMemory('p');
  pinTranscriptMemory('p');
  unpinTranscriptMemory('p');
  expect(hasTranscriptMemoryPin('p')).toBe(true);
  unpinTranscriptMemory('p');
  unpinTranscriptMemory('p');
  expect(currentPinnedTranscriptSessionIds()).toEqual([]);
});
