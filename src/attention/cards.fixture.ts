import { type DecisionCard, parseDecisionCard } from './decisionCard';

export function testCard(wire: Record<string, unknown> = {}): DecisionCard {
  const card = parseDecisionCard({ id: 'c1', sourceMachineId: 'm1', sessionId: 's1', ...wire });
  if (!card) throw new Error('not a card');
  return card;
}

/** A question card as a machine sends it; each question has the options A and B. */
export function wireQuestionCard(...questions: { id: string; multiSelect?: boolean }[]) {
  const items = questions.map((item) => ({
    question: `${item.id}?`,
    options: [{ label: 'A' }, { label: 'B' }],
    ...item,
  }));
  return { kind: 'question', facts: [{ kind: 'question', value: { questionId: 'q', questions: items } }] };
}
