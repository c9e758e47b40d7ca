/*
 * Answers requests about personas and their threads. personas keeps the records, folder resolves
 * the directories that a request names, and turns runs the replies. The id of a thread is also the
 * one under which turns and sessions know the conversation, so starting afresh, deleting a persona
 * and creating a task can reach the work in progress as well as the record.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { outboxMessageSchema } from '../messages';
import { DEFAULT_PERSONA_ID } from '../personas';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

export const personaOperations = ({ personas, sessions, folder, turns }: MachineParts): Operations => ({
  'wobba-list': operation(NO_PARAMS, () => ({ success: true, wobbas: personas.list() })),

  'wobba-open': operation(z.object({ wobbaId: z.string().default(DEFAULT_PERSONA_ID) }), ({ wobbaId }) => ({
    success: true,
    wobba: personas.open(wobbaId),
  })),

  'wobba-threads': operation(z.object({ wobbaId: z.string() }), ({ wobbaId }) => ({
    success: true,
    threads: personas.threads(wobbaId),
    touchedWorkspaces: personas.touchedWorkspaces(wobbaId),
  })),

  'conversation-start-fresh': operation(z.object({ threadId: z.string() }), ({ threadId }) => {
    // The check and the change follow each other without an await, so no turn can start in
    // between.
    if (turns.isBusy(threadId)) return { success: false, error: 'CONVERSATION_BUSY: the agent is replying' };
    return { success: true, ...personas.startFresh(threadId) };
  }),

  'wobba-create': operation(
    z.object({
      name: z.string().trim().min(1),
      color: z.string(),
      memoryMode: z.enum(['shared', 'independent']),
      workdir: z.string().optional(),
    }),
    ({ workdir, ...persona }) => ({
      success: true,
      wobba: personas.create({ ...persona, ...(workdir && { workdir: folder.resolve(workdir) }) }),
    }),
  ),

  'wobba-update': operation(
    z.object({
      wobbaId: z.string(),
      name: z.string().trim().min(1).optional(),
      color: z.string().optional(),
      workdir: z.string().optional(),
    }),
    ({ wobbaId, workdir, ...change }) => ({
      success: true,
      wobba: personas.update(wobbaId, { ...change, ...(workdir && { workdir: folder.resolve(workdir) }) }),
    }),
  ),

  'wobba-delete': operation(z.object({ wobbaId: z.string() }), async ({ wobbaId }) => {
    for (const sessionId of personas.delete(wobbaId)) {
      // An archived conversation starts no further work when its turn ends.
      sessions.archive(sessionId, true);
      // The conversations are stopped one after another, and success is reported only after the
      // last stop has settled.
      await turns.stop(sessionId);
    }
    return { success: true };
  }),

  'wobba-task-create': operation(
    z.object({ wobbaId: z.string(), projectDir: z.string(), firstMessage: z.string().optional() }),
    ({ wobbaId, projectDir, firstMessage }) => {
      // The thread has to exist first, because the message is queued under its id. Without a first
      // message, the thread is created and nothing is queued.
      const threadId = personas.startThread(wobbaId, folder.resolve(projectDir));
      if (firstMessage)
        turns.enqueue(threadId, outboxMessageSchema.parse({ id: randomUUID(), text: firstMessage }));
      return { success: true, threadId, wobbaId };
    },
  ),
});
