/*
 * Lists, reads, answers, refreshes and shelves cards by handing each request to the card store.
 * Answering is the only operation that also involves the turns, since an answer may have to be
 * taken up by the agent.
 */
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * Shared by the schemas below through the shorthand property, so the field is called cardId in
 * each request.
 */
const cardId = z.string();

const filterSchema = z.object({
  status: z.string(),
  cursor: z.string().nullish(),
  limit: z.number().optional(),
  wobbaId: z.string().nullish(),
  includeLater: z.boolean().optional(),
  laterOnly: z.boolean().optional(),
});

export const cardOperations = ({ cards, turns }: MachineParts): Operations => ({
  'card-capabilities': operation(NO_PARAMS, () => ({
    capability: 'yoq.cards.v1',
    methods: ['card-list', 'card-get', 'card-answer', 'card-refresh', 'card-snooze'],
    features: ['cards.later', 'cards.handoff'],
  })),

  'card-list': operation(filterSchema, (filter) => cards.list(filter)),

  'card-get': operation(z.object({ cardId }), (params) => cards.get(params.cardId)),

  'card-answer': operation(
    z.object({ cardId, choiceIds: z.array(z.string()), note: z.string().nullable(), actor: z.string() }),
    ({ cardId: id, choiceIds, note, actor }) => {
      // The answer is recorded first, and the result tells whether something was already waiting
      // for it. Only if nothing was does the card go to the turns; without this condition an
      // awaited answer would be handled twice.
      const { card, wasAwaited } = cards.answer(id, { choiceIds, note, answeredBy: actor });
      if (!wasAwaited) turns.takeUp(card);
      return card;
    },
  ),

  'card-refresh': operation(z.object({ cardId }), (params) => ({ card: cards.refresh(params.cardId) })),

  /** Snoozes the card for good or until a time. Here the two don't differ. */
  'card-snooze': operation(z.object({ cardId }), (params) => cards.shelve(params.cardId)),
});
