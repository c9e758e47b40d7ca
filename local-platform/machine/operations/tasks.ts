/*
 * Connects the requests about work items, runs and orchestration flows with the machine's plans,
 * background runs, flows and turns. Handlers that wait for something to stop answer with success
 * after the stop has finished.
 */
import { z } from 'zod';
import { type MachineParts, type Operations, operation } from './operation';

const wobbaId = z.string();

export const taskOperations = ({ plans, background, flows, turns }: MachineParts): Operations => ({
  'wobba-work-items': operation(z.object({ wobbaId, doneLimit: z.number().default(20) }), (params) =>
    plans.head(params.wobbaId, params.doneLimit),
  ),

  'wobba-work-items-page': operation(
    z.object({
      wobbaId,
      section: z.enum(['done', 'history']),
      cursor: z.string().nullable(),
      limit: z.number(),
    }),
    ({ section, cursor, limit, ...params }) => plans.page(params.wobbaId, section, cursor, limit),
  ),

  'wobba-task-remove': operation(z.object({ wobbaId, todoId: z.string() }), async ({ todoId, ...params }) => {
    // Removing the item yields the ids of the threads that worked on it, so the removal comes
    // before the stops. The turns are stopped one after the other, and an item without threads
    // goes straight to the answer.
    for (const threadId of plans.remove(params.wobbaId, todoId)) await turns.stop(threadId);
    return { success: true };
  }),

  'list-work-items': operation(z.object({ sessionId: z.string().optional() }), ({ sessionId }) => ({
    success: true,
    data: background.list(sessionId),
  })),

  'stop-run': operation(z.object({ runId: z.string() }), async ({ runId }) => {
    await background.stop(runId);
    return { success: true };
  }),

  'get-orchestration-flow': operation(z.object({ profileId: z.string() }), ({ profileId }) => ({
    success: true,
    flow: flows.get(profileId),
  })),
});
