/*
 * Taps a notification for session 'a' three times against faked ports, and records what is loaded
 * and how often the connection is checked.
 */
import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import { onPushTapped } from './pushTaps';

test('a tapped notification checks the connection, and loads what is on screen unless the cursor can go on', () => {
  const verified = vi.spyOn(apiSocket, 'verifyTransport').mockReturnValue();
  const loaded: unknown[] = [];
  const tap = (residentTailContinuable: boolean) =>
    onPushTapped(
      {
        residentTailContinuable: () => residentTailContinuable,
        transcriptCursor: new TranscriptCursorRuntime({
          pullDelta: async () => ({ rev: null, reset: false }),
          pullPage: async () => ({ rev: null }),
          isOpen: () => false,
          supported: () => true,
        }),
        loadVisibleSessionMessages: async (...load) => void loaded.push(load),
      },
      'a',
    );
  // Nobody watches 'a' yet, so that the tap ends after the connection check.
  tap(false);
  expect(loaded).toEqual([]);
  addLiveSubscriber('a');
  // With a watcher and a continuable tail, the cursor's `catchUp` takes over, and no load follows.
  tap(true);
  expect(loaded).toEqual([]);
  tap(false);
  expect(loaded).toEqual([['a', { force: true, reason: 'push-open' }]]);
  // One check for each tap, also for the two that loaded nothing.
  expect(verified.mock.calls).toEqual([['push-open'], ['push-open'], ['push-open']]);
  removeLiveSubscriber('a');
});
