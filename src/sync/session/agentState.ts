/**
 * The permission requests of a session's agent. A request's id is that of the tool call that needs it. Newer daemons
 * bring values that this app doesn't know; none of them may hide a request that the agent waits on.
 */
import { z } from 'zod';
import { lenient } from '@/utils/lenient';

const text = lenient(z.string().nullable());
const time = lenient(z.number().nullable());

const PendingRequestSchema = z.object({
  tool: z.string(),
  arguments: z.unknown().optional(),
  createdAt: time,
  /** The agent on whose behalf the request was raised. */
  originSessionId: text,
  originAgentId: text,
  originAgentLabel: text,
});

const CompletedRequestSchema = z.object({
  tool: text,
  arguments: z.unknown().optional(),
  createdAt: time,
  completedAt: time,
  status: z.enum(['canceled', 'denied', 'approved']),
  reason: text,
  mode: text,
  /** Tools that are approved for the rest of the session. */
  allowedTools: lenient(z.array(z.string()).nullable()),
  decision: lenient(z.enum(['approved', 'approved_for_session', 'denied', 'abort']).nullable()),
});

/** Requests by their ids; one that can't be read is left out. */
function requestsOf<T>(request: z.ZodType<T>) {
  return z.record(z.string(), z.unknown()).transform((entries): Record<string, T> => {
    const readable = Object.entries(entries).flatMap(([id, entry]) => {
      const { success, data } = request.safeParse(entry);
      return success ? [[id, data] as const] : [];
    });
    return Object.fromEntries(readable);
  });
}

export const AgentStateSchema = z.object({
  /** The user drives the session directly at the machine. */
  controlledByUser: lenient(z.boolean().nullable()),
  /** In another form it makes the whole state unreadable, since nothing could be said of what is open. */
  requests: requestsOf(PendingRequestSchema).nullish(),
  completedRequests: lenient(requestsOf(CompletedRequestSchema).nullable()),
});

export type CompletedRequest = z.infer<typeof CompletedRequestSchema>;
export type AgentState = z.infer<typeof AgentStateSchema>;
