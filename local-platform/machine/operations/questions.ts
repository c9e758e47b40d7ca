/*
 * Lets a client list the questions to the user and answer, dismiss or hold one of them by its id.
 * The questions themselves are kept by the machine's questions part; the operations here check the
 * input, pass it on and wrap the result.
 */
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * Through the defaults, a field that is left out arrives as null, so the code behind sees a string
 * or null but not undefined.
 */
const itemAnswerSchema = z.object({
  selected: z.array(z.string()),
  other: z.string().nullable().default(null),
  note: z.string().nullable().default(null),
});

const questionId = z.string();

export const questionOperations = ({ questions }: MachineParts): Operations => ({
  'user-question-list': operation(NO_PARAMS, () => ({
    success: true,
    data: { questions: questions.list() },
  })),

  'user-question-answer': operation(
    z.object({ questionId, answers: z.record(z.string(), itemAnswerSchema) }),
    ({ questionId: id, answers }) => {
      questions.answer(id, answers);
      return { success: true };
    },
  ),

  'user-question-dismiss': operation(
    z.object({ questionId, reply: z.string().optional() }),
    ({ questionId: id, reply }) => {
      questions.dismiss(id, reply ?? null);
      return { success: true };
    },
  ),

  'user-question-hold': operation(z.object({ questionId }), ({ questionId: id }) => ({
    success: true,
    data: { deadlineAt: questions.hold(id) },
  })),
});
