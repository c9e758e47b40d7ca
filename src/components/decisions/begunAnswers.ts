/** Keeps the answers that the user has begun, with their requests: the app may reload by itself, and the agent still waits. */
import type { z } from 'zod';
import { isLive } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { userQuestionStore } from '@/attention/userQuestionStore';
import {
  type BegunForm,
  deleteBegunAnswer,
  loadBegunAnswers,
  saveBegunAnswer,
} from '@/sync/settings/persistence';

/** `toJson` gives what the schema reads. */
export function begunAnswers<Answer>(
  form: BegunForm,
  schema: z.ZodType<Answer>,
  toJson: (answer: Answer) => unknown,
) {
  return {
    load: (): ReadonlyMap<string, Answer> =>
      new Map(
        loadBegunAnswers(form).flatMap(({ id, answer }) => {
          const { success, data } = schema.safeParse(answer);
          return success ? [[id, data] as const] : [];
        }),
      ),
    keep: (answers: ReadonlyMap<string, Answer>, before: ReadonlyMap<string, Answer>): void => {
      if (answers === before) return;
      for (const [id, answer] of answers) {
        if (answer !== before.get(id)) saveBegunAnswer(form, id, toJson(answer));
      }
      for (const id of before.keys()) {
        if (!answers.has(id)) deleteBegunAnswer(form, id);
      }
    },
  };
}

/** What is shown stays in memory: an answer that doesn't arrive reopens its request. */
function forgetEnded(ended: readonly string[]): void {
  for (const form of ['choices', 'questions'] as const) {
    for (const { id } of loadBegunAnswers(form)) {
      if (ended.includes(id)) deleteBegunAnswer(form, id);
    }
  }
}

useDecisionDockStore.subscribe(({ cards }, before) => {
  const ended = cards.filter((card) => !isLive(card) && !before.cards.includes(card));
  if (ended.length > 0) forgetEnded(ended.map(({ id }) => id));
});
userQuestionStore.subscribe(({ ended }, before) => {
  if (ended !== before.ended) forgetEnded(ended);
});
