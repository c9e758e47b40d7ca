// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { addLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { useAllMachines } from './machineHooks';
import { useProjects } from './projectHooks';
import {
  useAllSessions,
  useSessionLastMessageTimes,
  useSessionMachineIds,
  useSessions,
  useSessionsByIds,
} from './sessionHooks';
import { useAcceptedFriends, useFriendRequests, useRequestedFriends } from './socialHooks';
import { storage } from './storage';
import { sessionRow, textRecord } from './testRecords.fixture';

// Runs the work at once, so that the tests needn't wait for a frame.
vi.mock('@/utils/afterFrame', () => ({ afterFrame: (run: () => void) => run() }));

const IDS = Array.from({ length: 2000 }, (_, index) => `s${index}`);
/**
 * Out of creation order and with an unknown id, to show that order is kept and gaps are dropped. A
 * constant array also keeps its identity between drawings, by which the derived lists are
 * remembered.
 */
const SOME_IDS = ['s3', 'unknown', 's1'];

/**
 * Taken once: the reset before each test restores the initial state, with these same functions.
 */
const { applySessions, applyReady, applyLiveStream, upsertSessionMessages } = storage.getState();

// The second argument replaces the state instead of merging into it, so no key survives from the
// previous test.
beforeEach(() => storage.setState(storage.getInitialState(), true));

/**
 * Later ids are newer, by creation and by update. Calling applyReady ends the first load; until
 * then the lists stay empty.
 */
function showSessions(ids: readonly string[]) {
  applySessions(ids.map((id, index) => sessionRow({ id, createdAt: index, updatedAt: index })));
  applyReady();
}

test('lists are empty until the first load is over', () => {
  applySessions([sessionRow({ active: false })]);
  const lists = drawHook(() => [
    useAllSessions(),
    useSessionsByIds(['a']),
    useSessionMachineIds(),
    useSessions(),
  ]);
  expect(lists.results).toEqual([[[], [], [], null]]);
  act(applyReady);
  expect(lists.results.at(-1)).toMatchObject([[{ id: 'a' }], [{ id: 'a' }], ['m'], ['offline', { id: 'a' }]]);
  lists.unmount();
});

test('streamed text neither renders a list again nor sorts one', () => {
  showSessions(IDS);
  const lists = [
    useAllSessions,
    useSessions,
    useSessionMachineIds,
    useAllMachines,
    useProjects,
    useAcceptedFriends,
    useFriendRequests,
    useRequestedFriends,
    () => useSessionsByIds(IDS),
    () => useSessionLastMessageTimes(IDS),
  ].map((useList) => drawHook<unknown>(useList));
  const drawings = () => lists.map(({ results }) => results.length);
  // Spied on only after the first drawing, whose sorting is expected.
  const sort = vi.spyOn(Array.prototype, 'sort');

  addLiveSubscriber('s7');
  act(() => {
    for (let piece = 0; piece < 1000; piece += 1) applyLiveStream('s7', { kind: 'text-delta', text: '.' });
  });
  // Proves that the text did arrive; otherwise the two checks below would pass without testing
  // anything.
  expect(storage.getState().sessionLiveStream.get('s7')?.text).toHaveLength(1000);
  expect(sort).not.toHaveBeenCalled();
  expect(drawings()).toEqual(lists.map(() => 1));

  act(() => applySessions([sessionRow({ id: 's7', updatedAt: 9999 })]));
  expect(sort).toHaveBeenCalled();
  // Only the two full lists and the one by ids contain the changed row. The machine ids are
  // derived anew but have the same members, and the message times depend on transcripts, not on
  // rows.
  expect(drawings()).toEqual([2, 2, 1, 1, 1, 1, 1, 1, 2, 1]);
  // The prototype is shared, so the spy would otherwise stay on for later tests.
  sort.mockRestore();
  for (const list of lists) list.unmount();
});

test('a list of chosen sessions keeps their order and follows only them', () => {
  showSessions(['s1', 's2', 's3']);
  const chosen = drawHook(() => useSessionsByIds(SOME_IDS));
  act(() => applySessions([sessionRow({ id: 's2', updatedAt: 5000 })]));
  act(() => applySessions([sessionRow({ id: 's1', updatedAt: 5000 })]));
  // Two drawings, not three: the change to s2 is outside the chosen ids. The newer updatedAt of s1
  // doesn't move it ahead of s3.
  expect(chosen.results.map((sessions) => sessions.map(({ id }) => id))).toEqual([
    ['s3', 's1'],
    ['s3', 's1'],
  ]);
  chosen.unmount();
});

test('the last message of a session is the last one that the user wrote', () => {
  showSessions(['s1', 's2', 's3']);
  const times = drawHook(() => useSessionLastMessageTimes(SOME_IDS));
  // Turns a text record into one that the user wrote, with the same creation time.
  const written = (createdAt: number) => ({
    ...textRecord(createdAt),
    role: 'user' as const,
    content: { type: 'text' as const, text: 'Hi' },
  });
  act(() => void upsertSessionMessages('s1', [written(10), written(20), textRecord(30)]));
  act(() => void upsertSessionMessages('s1', [textRecord(40)]));
  act(() => void upsertSessionMessages('s3', [textRecord(50)]));
  // The first batch gives 20, since the record at 30 isn't the user's. The records at 40 and 50
  // aren't either, so they change no time, add no entry for s3 and cause no third drawing.
  expect(times.results.map((map) => [...map])).toEqual([[], [['s1', 20]]]);
  times.unmount();
});
