// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { useOverlayStore } from '@/components/ui/sheet/overlayStore';
import { dismissToast, useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { noteTime } from '@/utils/otherClocks';
import { UserQuestionHost } from './UserQuestionHost';

vi.mock('@/attention/userQuestionOperations', () => ({ refreshUserQuestions: vi.fn() }));
vi.mock('@/components/navigation/useOpenConversation', () => ({ openConversation: vi.fn() }));

beforeEach(() => {
  dismissToast();
  userQuestionStore.setState(userQuestionStore.getInitialState());
});

const ask = (id: string, sessionId: string) => {
  const item = { id: 'q', question: `${id}?`, options: [{ label: 'Yes' }] };
  const question = parseUserQuestion({ id, sessionId, questions: [item] });
  userQuestionStore.getState().applyEvent('created', question);
};

/** Draws the host. Returns which notice shows some time after a change. */
function noticeAfter(): (change: () => void) => string {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { now } = drawHook(() => {
    UserQuestionHost();
    return useCurrentToast()?.message ?? 'nothing';
  });
  return (change) => {
    act(change);
    act(() => vi.advanceTimersByTime(500));
    return now();
  };
}

test('questions asked at once are announced one after another, until their conversation shows them', () => {
  const shownAfter = noticeAfter();
  const { claim, release } = userQuestionStore.getState();
  const askThree = () => {
    ask('a', 's1');
    ask('b', 's2');
    ask('c', 's3');
  };
  expect(shownAfter(askThree)).toBe('a?');
  expect(shownAfter(dismissToast)).toBe('b?');
  expect(shownAfter(() => claim('s2'))).toBe('c?');
  expect(shownAfter(dismissToast)).toBe('nothing');
  // The conversation closes with the question unanswered.
  expect(shownAfter(() => release('s2'))).toBe('b?');
});

test('a permission is announced once, if it is asked for while the app runs and its conversation is not in front', () => {
  const shownAfter = noticeAfter();
  const { claim, release } = userQuestionStore.getState();
  const request = (command: string, createdAt = Date.now()) => {
    const requests = { [command]: { tool: 'Bash', arguments: { command }, createdAt } };
    storage.getState().applySessions([sessionRow({ id: 'run', agentState: { requests } })]);
  };
  expect(shownAfter(() => request('old', Date.now() - 1))).toBe('nothing');
  expect(shownAfter(() => request('ls'))).toBe('Terminal, ls');
  expect(shownAfter(() => claim('run'))).toBe('nothing');
  expect(shownAfter(() => request('pwd'))).toBe('nothing');
  expect(shownAfter(() => release('run'))).toBe('nothing');
  expect(shownAfter(() => request('date'))).toBe('Terminal, date');
});

test('a notice waits until no dialog is open, and comes back if one has covered it', () => {
  const shownAfter = noticeAfter();
  const openDialog = () => useOverlayStore.getState().add('dialog');
  const closeDialog = () => useOverlayStore.getState().remove('dialog');
  expect(shownAfter(() => ask('a', 's1'))).toBe('a?');
  expect([openDialog, closeDialog].map(shownAfter)).toEqual(['nothing', 'a?']);
  expect([dismissToast, openDialog, closeDialog].map(shownAfter)).toEqual(['nothing', 'nothing', 'nothing']);
});

test('a question stays until it is over by the clock of its machine', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  drawHook(UserQuestionHost);
  const createdAt = Date.now() - 3_600_000;
  noteTime('m1', createdAt);
  const items = [{ id: 'q', question: 'Now?', options: [{ label: 'Yes' }] }];
  const question = { id: 'd', machineId: 'm1', questions: items, createdAt, deadlineAt: createdAt + 60_000 };
  const isOpen = () => {
    act(() => userQuestionStore.getState().prune(Date.now()));
    return userQuestionStore.getState().questions.some(({ id }) => id === 'd');
  };
  act(() => publishAppEvent('norvo:user-question-updated', { action: 'created', question }));
  expect(isOpen()).toBe(true);
  act(() => vi.advanceTimersByTime(61_000));
  expect(isOpen()).toBe(false);
});
