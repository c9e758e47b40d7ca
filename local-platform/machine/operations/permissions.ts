/*
 * Hands replies to permission requests to permissions, and input for a running command or its move
 * to the background to commands. Every operation needs a session, from the scope of the call or
 * from its sessionId. Success means that the request was handed over without an exception.
 */
import { z } from 'zod';
import { type MachineParts, type Operations, sessionOperation } from './operation';

const replySchema = z.object({
  id: z.string(),
  approved: z.boolean(),
  mode: z.string().optional(),
  allowTools: z.array(z.string()).optional(),
  decision: z.enum(['approved', 'approved_for_session', 'denied', 'abort']).optional(),
  reason: z.string().optional(),
  updatedInput: z.unknown().optional(),
});

const standardInputSchema = z.object({
  id: z.string(),
  response: z.object({ action: z.literal('accept'), content: z.object({ text: z.string() }) }),
});

export const permissionOperations = ({ permissions, commands }: MachineParts): Operations => ({
  permission: sessionOperation(replySchema, (sessionId, reply) => {
    permissions.answer(sessionId, reply);
    return { success: true };
  }),

  /** Sends a line to the standard input of a running command. */
  elicitation: sessionOperation(standardInputSchema, (_sessionId, { id, response }) => {
    // The command is addressed by its id alone; the session only has to be named.
    commands.answer(id, response.content.text);
    return { success: true };
  }),

  'send-to-background': sessionOperation(z.object({ callId: z.string() }), (_sessionId, { callId }) => {
    commands.toBackground(callId);
    return { success: true };
  }),
});
