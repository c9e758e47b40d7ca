import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const cardId = z.string();

export const cardOperations = ({ cards }: MachineParts): Operations => ({
  'card-capabilities': operation(NO_PARAMS, () => ({
    capability: 'yoq.cards.v1',
    methods: ['card-list', 'card-get', 'card-answer'],
    features: ['cards.later'],
  })),

  'card-list': operation(z.object({ status: z.string() }), ({ status }) => ({
    cards: status === 'pending' ? cards.pending() : [],
    hasMore: false,
  })),

  'card-get': operation(z.object({ cardId }), (params) => cards.get(params.cardId)),

  'card-answer': operation(
    z.object({ cardId, choiceIds: z.array(z.string()), note: z.string().nullable(), actor: z.string() }),
    ({ cardId: id, choiceIds, note, actor }) => cards.answer(id, { choiceIds, note, answeredBy: actor }),
  ),
});
