// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import type { ToolCallMessage } from '../transcript/reducer/reducerTypes';
import { createEmptySessionMessages } from './emptyRecords';
import { storage } from './storage';
import { sessionRow, textRecord } from './testRecords.fixture';
import {
  useSessionLiveStream,
  useSessionMessages,
  useSessionTimeline,
  useSessionTodos,
} from './transcriptHooks';

/**
 * The tests share one store, so what one leaves there, the next one finds. Each unmounts its hooks
 * to release their subscriptions.
 */
const { applySessions, applyLiveStream, upsertSessionMessages, setSessionMessagesStatus } =
  storage.getState();

test('a session stays watched until the last screen has left it', () => {
  const watched = () => [hasLiveSubscriber('a'), hasLiveSubscriber('b')];
  const one = drawHook(() => useSessionTimeline('a'));
  const other = drawHook(() => useSessionTimeline('a'));
  // Changing the id runs the cleanup for a, which the other screen still holds.
  one.draw(() => useSessionTimeline('b'));
  expect(watched()).toEqual([true, true]);
  other.unmount();
  expect(watched()).toEqual([false, true]);
  // The empty id releases b and subscribes to nothing.
  one.draw(() => useSessionTimeline(''));
  expect([...watched(), hasLiveSubscriber('')]).toEqual([false, false, false]);
  one.unmount();
});

test('a timeline renders again for its messages, flags and notice, not for the text that streams in', () => {
  applySessions([sessionRow()]);
  const timeline = drawHook(() => useSessionTimeline('a'));
  act(() => applyLiveStream('a', { kind: 'text-delta', text: 'Hello' }));
  // One entry means one render: the text delta changed the live stream, of which the timeline
  // selects only the notice.
  expect(timeline.results).toEqual([
    {
      messages: [],
      isLoaded: false,
      hasOlderMessages: false,
      hasNewerMessages: false,
      isLoadingOlder: false,
      isSyncing: false,
      relayError: null,
      notice: null,
    },
  ]);
  act(() => applyLiveStream('a', { kind: 'notice', notice: 'Failed' }));
  act(() => setSessionMessagesStatus('a', { relayError: 'load_failed' }));
  act(() => void upsertSessionMessages('a', [textRecord(1)]));
  // The lengths must match too, so each of the three writes causes exactly one render.
  expect(timeline.results.slice(1)).toMatchObject([
    { notice: 'Failed', relayError: null },
    { notice: 'Failed', relayError: 'load_failed' },
    { messages: [{ id: 'r1#0' }], isLoaded: true },
  ]);
  timeline.unmount();
});

test('without a session there is nothing left to load', () => {
  const messages = drawHook(() => useSessionMessages(''));
  expect(messages.results).toMatchObject([{ messages: [], isLoaded: true }]);
  messages.unmount();
});

test("the session's plan goes before those of its tool calls, also when it is empty", () => {
  const planCall: ToolCallMessage = {
    kind: 'tool-call',
    id: 'call',
    createdAt: 1,
    children: [],
    tool: {
      name: 'TodoWrite',
      state: 'completed',
      input: { todos: [{ id: '1', content: 'Ship' }] },
      createdAt: 1,
      startedAt: 1,
      completedAt: 1,
      description: null,
    },
  };
  // The plan stands only in the message. The reducer state has no latestTodos yet, so the hook
  // falls back to findStoredPlan.
  const transcript = { ...createEmptySessionMessages(), messages: [planCall] };
  const todos = drawHook(() => useSessionTodos('b'));
  act(() => storage.setState({ sessionMessages: new Map([['b', transcript]]) }));
  // This write brings no plan, and the expected results have no entry for it.
  act(() => void upsertSessionMessages('b', [textRecord(2)]));
  // An empty list isn't nullish, so it wins over the plan of the tool call.
  act(() => void upsertSessionMessages('b', [], { plan: { todos: [], timestamp: 1 } }));
  expect(todos.results).toEqual([null, [{ id: '1', content: 'Ship', status: 'pending' }], []]);
  todos.unmount();
});

test('who leaves during an answer and comes back finds all of it, without work for other screens meanwhile', () => {
  const say = (text: string) => applyLiveStream('busy', { kind: 'text-delta', text });
  // Only while thinking is true does the session stay subscribed after a screen leaves it.
  applySessions([sessionRow({ id: 'busy', thinking: true, thinkingAt: 1 })]);
  const before = drawHook(() => useSessionLiveStream('busy'));
  act(() => say('One'));
  before.unmount();
  const notified = vi.fn();
  const stop = storage.subscribe(notified);
  // The session now counts as covered, so this piece is kept without an update to the store's
  // subscribers.
  say(', two');
  stop();
  expect(notified).not.toHaveBeenCalled();

  // Mounting uncovers the stream in a layout effect, which brings in the held text before the
  // check.
  const after = drawHook(() => useSessionLiveStream('busy'));
  expect(after.now()?.text).toBe('One, two');
  after.unmount();
  // The end of the turn releases the subscription that the first unmount left behind, without
  // waiting for the five-minute timer.
  applySessions([sessionRow({ id: 'busy', thinking: false, thinkingAt: 2 })]);
  expect(hasLiveSubscriber('busy')).toBe(false);
});
