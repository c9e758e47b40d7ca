// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { parseSecretPrompt } from '@/attention/secretPrompt';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { parseUserQuestion } from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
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

test('a request of another machine is not shown in the conversation that it names', () => {
  const questions = [{ id: 'q', question: 'Q?', options: [{ label: 'Yes' }] }];
  const ask = (machineId: string) => {
    const question = parseUserQuestion({ id: machineId, machineId, sessionId: 'a', questions });
    const prompt = parseSecretPrompt({ id: machineId, machineId, sessionId: 'a', label: 'PIN' });
    userQuestionStore.getState().applyEvent('created', question);
    secretPromptStore.getState().applyEvent('created', prompt);
  };
  for (const machineId of ['other', 'm']) ask(machineId);
  const { now } = drawHook(() => useOpenRequests('a'));
  act(() => storage.getState().applySessions([sessionRow()]));
  expect(now()).toMatchObject({ count: 2, question: { id: 'm' }, secret: { id: 'm' } });
});
