// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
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

test('questions asked at once are announced one after another, until their conversation shows them', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { now } = drawHook(() => {
    UserQuestionHost();
    return useCurrentToast()?.message ?? 'nothing';
  });
  const shown = () => {
    act(() => vi.advanceTimersByTime(500));
    return now();
  };
  act(() => {
    ask('a', 's1');
    ask('b', 's2');
    ask('c', 's3');
  });
  expect(shown()).toBe('a?');
  act(dismissToast);
  expect(shown()).toBe('b?');
  act(() => userQuestionStore.getState().claim('s2'));
  expect(shown()).toBe('c?');
  act(dismissToast);
  expect(shown()).toBe('nothing');
  // The conversation closes with the question unanswered.
  act(() => userQuestionStore.getState().release('s2'));
  expect(shown()).toBe('b?');
});

test('a permission is announced once, while its machine is there and its conversation is not in front', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const requests = (id: string) => ({ requests: { [id]: { tool: 'Bash', arguments: { command: id } } } });
  storage
    .getState()
    .applySessions([
      sessionRow({ id: 'run', agentState: requests('ls') }),
      sessionRow({ id: 'away', active: false, agentState: requests('pwd') }),
    ]);
  const { now } = drawHook(() => {
    UserQuestionHost();
    return useCurrentToast() ?? 'nothing';
  });
  act(() => vi.advanceTimersByTime(500));
  expect(now()).toMatchObject({ title: 'Your permission is needed', message: 'Terminal, ls' });
  act(() => userQuestionStore.getState().claim('run'));
  act(() => vi.advanceTimersByTime(500));
  expect(now()).toBe('nothing');

  act(() => userQuestionStore.getState().release('run'));
  act(() => vi.advanceTimersByTime(500));
  act(dismissToast);
  for (const active of [false, true]) {
    act(() =>
      storage.getState().applySessions([sessionRow({ id: 'run', active, agentState: requests('ls') })]),
    );
    act(() => vi.advanceTimersByTime(500));
  }
  expect(now()).toBe('nothing');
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
