/*
 * Lists an owner's ideas and records decisions on them, turning an accepted idea into a planned
 * item.
 */
import { z } from 'zod';
import { type MachineParts, type Operations, operation } from './operation';

const ownerId = z.string();

export const ideaOperations = ({ ideas, plans }: MachineParts): Operations => ({
  'idea-list': operation(z.object({ ownerId }), (params) => ({
    success: true,
    ideas: ideas.list(params.ownerId),
  })),

  'idea-decide': operation(
    z.object({
      ownerId,
      ideaId: z.string(),
      expectedRevision: z.number(),
      decision: z.enum(['accepted', 'deferred', 'rejected']),
    }),
    ({ ideaId, expectedRevision, decision, ...params }) => {
      // The decision comes first, with the revision that the client saw. If it throws, no item is
      // added. The item goes to the owner named in the stored idea, not to the one in the request.
      const idea = ideas.decide(params.ownerId, ideaId, expectedRevision, decision);
      // An accepted idea becomes an item of the persona's work.
      if (decision === 'accepted') plans.add(idea.ownerId, { title: idea.title });
      return { success: true, idea };
    },
  ),
});
