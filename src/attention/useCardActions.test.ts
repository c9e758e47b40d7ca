// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { testCard } from './cards.fixture';
import { useDecisionDockStore } from './decisionDockStore';
import { useCardActionRunner } from './useCardActions';

test('a card is answered once, and no more after it was settled elsewhere', async () => {
  const card = testCard();
  useDecisionDockStore.setState({ cards: [card] });
  const answers = manualCalls<[], void>();
  const { now } = drawHook(() => useCardActionRunner('i18nWobba.cardHandled'));
  // The `void` keeps `act` from waiting for an answer that the test gives only later.
  const press = () => act(async () => void now().run(card, 'answer', answers.call));
  await press();
  // The first press is still in flight, so this one returns before it calls anything.
  await press();
  expect(answers.calls).toHaveLength(1);
  await answers.answer(0, undefined);

  // The pressed card still says it is pending; the runner must go by the stored one.
  act(() => useDecisionDockStore.setState({ cards: [testCard({ status: 'answered' })] }));
  await press();
  expect(answers.calls).toHaveLength(1);
  expect(now().error).toBeTruthy();
});
