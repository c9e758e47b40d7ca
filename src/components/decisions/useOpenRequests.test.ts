// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useOpenRequests } from './useOpenRequests';

test('a question that a card asks too does not hide the next one', () => {
  const questions = [{ id: 'q', question: 'Q?', options: [{ label: 'Yes' }] }];
  for (const [createdAt, id] of ['asked-by-card', 'asked-alone'].entries()) {
    const question = parseUserQuestion({ id, sessionId: 's1', questions, createdAt });
    userQuestionStore.getState().applyEvent('created', question);
  }
  const { now } = drawHook(() => useOpenRequests('s1'));
  expect(now()).toMatchObject({ count: 2, question: { id: 'asked-by-card' } });
  act(() => useDecisionDockStore.setState({ cards: [testCard({ correlationId: 'asked-by-card' })] }));
  expect(now()).toMatchObject({ count: 1, question: { id: 'asked-alone' } });
});
