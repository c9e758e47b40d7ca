// @vitest-environment happy-dom
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { dismissToast, useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { drawHook } from '@/utils/drawHook.fixture';
import { noteTime } from '@/utils/otherClocks';
import { UserQuestionHost } from './UserQuestionHost';

vi.mock('@/attention/userQuestionOperations', () => ({ refreshUserQuestions: vi.fn() }));
vi.mock('@/components/navigation/useOpenConversation', () => ({ openConversation: vi.fn() }));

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
