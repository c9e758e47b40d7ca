/*
 * Takes in messages for a conversation and lets clients look at or change those that still wait. A
 * message goes either through turns.enqueue, which reports whether it was dispatched, or straight
 * to turns.deliver. Operations that change the queue directly must announce it through
 * events.queueChanged themselves, and they answer with the list as it is afterwards. Each way in
 * for a new message checks its length before anything else happens.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { deliverable, fileAttachment, outboxMessageSchema, pictureSchema, replyToSchema } from '../messages';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';

/**
 * The shape for messages that skip the queue. Optional parts may be null as well as absent; the
 * handler of send-message-local turns both into the one form that turns.deliver gets.
 */
const directMessageSchema = z.object({
  id: z.string().min(1),
  text: z.string(),
  displayText: z.string().optional(),
  images: z.array(pictureSchema).nullish(),
  replyTo: replyToSchema.nullish(),
  attachments: z
    .array(
      z.object({
        name: z.string(),
        kind: z.enum(['image', 'file']),
        path: z.string().optional(),
        mime: z.string().optional(),
        size: z.number().optional(),
      }),
    )
    .nullish(),
  initialGoal: z.object({ objective: z.string(), tokenBudget: z.number().nullish() }).nullish(),
});

const MESSAGE_MAX_CHARS = 200_000;

/** Clients don't retry a message after an error that begins with this word. */
function refuseOversize({ text }: { text: string }): void {
  // The length counts UTF-16 units, so many emoji count as two. A text of exactly 200,000 passes,
  // and one of 200,001 is refused.
  if (text.length <= MESSAGE_MAX_CHARS) return;
  throw new OperationError(
    `PERMANENT_VALIDATION: A message may have ${MESSAGE_MAX_CHARS} characters at most`,
  );
}

export const queueOperations = ({ sessions, queue, turns, events }: MachineParts): Operations => ({
  'queue-message': sessionOperation(outboxMessageSchema, (sessionId, message) => {
    refuseOversize(message);
    const { dispatched } = turns.enqueue(sessionId, message);
    return { success: true, dispatched, messages: queue.list(sessionId) };
  }),

  'queue-list': sessionOperation(NO_PARAMS, (sessionId) => {
    sessions.view(sessionId);
    return { success: true, messages: queue.list(sessionId) };
  }),

  'queue-remove': sessionOperation(
    z.object({ id: z.string(), dispatch: z.boolean().default(false) }),
    (sessionId, { id, dispatch }) => {
      // For an id that is no longer queued this gives undefined. Then no event goes out, nothing
      // is delivered, and the reply says removed: false.
      const message = queue.remove(sessionId, id);
      if (message) events.queueChanged(sessionId);
      // The message leaves the queue before it is delivered, so it can't be waiting and running at
      // once.
      if (message && dispatch) turns.deliver(sessionId, deliverable(message));
      return { success: true, removed: message !== undefined, messages: queue.list(sessionId) };
    },
  ),

  'queue-update': sessionOperation(z.object({ id: z.string(), text: z.string() }), (sessionId, change) => {
    queue.update(sessionId, change);
    events.queueChanged(sessionId);
    return { success: true, messages: queue.list(sessionId) };
  }),

  'send-thread-message': operation(
    z.object({ threadId: z.string(), message: z.string() }),
    ({ threadId, message: text }) => {
      refuseOversize({ text });
      // The caller sends bare text, so the message gets its id here. Parsing it with the schema of
      // queue-message gives both ways into the queue the same shape.
      turns.enqueue(threadId, outboxMessageSchema.parse({ id: randomUUID(), text }));
      return { success: true };
    },
  ),

  'send-message-local': sessionOperation(
    directMessageSchema,
    (sessionId, { id, text, displayText, images, replyTo, attachments, initialGoal }) => {
      refuseOversize({ text });
      // Without a displayText, the text itself serves as the words. Missing lists become empty
      // ones, while a missing reply or goal becomes undefined.
      turns.deliver(sessionId, {
        id,
        text,
        words: displayText ?? text,
        images: images ?? [],
        attachments: (attachments ?? []).map(fileAttachment),
        replyTo: replyTo ?? undefined,
        goal: initialGoal
          ? { objective: initialGoal.objective, tokenBudget: initialGoal.tokenBudget ?? null }
          : undefined,
      });
      return { success: true, delivered: true };
    },
  ),
});
