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

export const permissionOperations = ({ permissions }: MachineParts): Operations => ({
  permission: sessionOperation(replySchema, (sessionId, reply) => {
    permissions.answer(sessionId, reply);
    return { success: true };
  }),
});
