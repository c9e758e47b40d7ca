/** The permission requests of a session's agent. A request's id is that of the tool call that needs it. */
import { z } from 'zod';

const PendingRequestSchema = z.object({
  tool: z.string(),
  arguments: z.unknown().optional(),
  createdAt: z.number().nullish(),
  /** The agent on whose behalf the request was raised. */
  originSessionId: z.string().nullish(),
  originAgentId: z.string().nullish(),
  originAgentLabel: z.string().nullish(),
});

const CompletedRequestSchema = z.object({
  tool: z.string().nullish(),
  arguments: z.unknown().optional(),
  createdAt: z.number().nullish(),
  completedAt: z.number().nullish(),
  status: z.enum(['canceled', 'denied', 'approved']),
  reason: z.string().nullish(),
  mode: z.string().nullish(),
  /** Tools that are approved for the rest of the session. */
  allowedTools: z.array(z.string()).nullish(),
  decision: z.enum(['approved', 'approved_for_session', 'denied', 'abort']).nullish(),
});

export const AgentStateSchema = z.object({
  /** The user drives the session directly at the machine. */
  controlledByUser: z.boolean().nullish(),
  requests: z.record(z.string(), PendingRequestSchema).nullish(),
  completedRequests: z.record(z.string(), CompletedRequestSchema).nullish(),
});

export type PendingRequest = z.infer<typeof PendingRequestSchema>;
export type CompletedRequest = z.infer<typeof CompletedRequestSchema>;
export type AgentState = z.infer<typeof AgentStateSchema>;
