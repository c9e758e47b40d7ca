/*
 * Serves what clients read from and change in a conversation: its messages, plan, reactions and
 * artifacts, and the search over conversations. Handlers get the stored record and the transcript
 * from sessions, and write changes to the record back with sessions.keep. The transcript's epoch
 * travels with pages and hydrated rows, so that a client can tell whether rows it holds still
 * belong to the same ledger.
 */
import { existsSync } from 'node:fs';
import { z } from 'zod';
import { withReaction } from '../reactions';
import type { PlanSnapshot } from '../sessionRecord';
import { DETAIL_MAX_ROWS, readNewer, readPage, readRows, readWindow } from '../transcript/reads';
import { searchSessions } from '../transcript/search';
import type { Transcript } from '../transcript/transcript';
import { type MachineParts, NO_PARAMS, type Operations, operation, sessionOperation } from './operation';

export const transcriptReadSchema = z.object({
  limit: z.number().optional(),
  offset: z.number().optional(),
  aroundMessageId: z.string().optional(),
  messageIds: z.array(z.string()).optional(),
  afterSeq: z.number().optional(),
  beforeSeq: z.number().optional(),
  byteBudget: z.number().optional(),
  targetUnits: z.number().optional(),
  expectedEpoch: z.number().optional(),
  skeleton: z.boolean().default(false),
});

/** Requests a page of the finished steps of the agent's plan, whatever else is requested. */
const planPageSchema = z.object({
  status: z.literal('completed').optional(),
  completedOffset: z.number().default(0),
  completedLimit: z.number().default(50),
  planRevision: z.number().optional(),
});

/** Clients read a transcript in five ways with this one operation. Its parameters decide which. */
export function readTranscript(transcript: Transcript, request: z.output<typeof transcriptReadSchema>) {
  // The order of the tests is the precedence: messageIds wins over afterSeq, and afterSeq over
  // skeleton. An empty list of ids still counts as a request for rows. The comparison with
  // undefined lets afterSeq be 0.
  const { messageIds, afterSeq, skeleton } = request;
  if (messageIds) return { messages: readRows(transcript, messageIds) };
  if (afterSeq !== undefined) return readNewer(transcript, { ...request, afterSeq });
  if (skeleton) return readWindow(transcript, request);
  return { ...readPage(transcript, request), ledgerEpoch: transcript.epoch };
}

function completedSteps(
  { todos, timestamp }: PlanSnapshot,
  { completedOffset, completedLimit }: z.output<typeof planPageSchema>,
) {
  // The offsets count completed steps, not positions in the whole plan, so the filter has to come
  // before the slice.
  const completed = todos.filter(({ status }) => status === 'completed');
  // With 120 completed steps, offset 50 and limit 50, end is 100 and so is the next offset. The
  // request with offset 100 has an end of 150, gets the last 20 steps and a next offset of null.
  const end = completedOffset + completedLimit;
  return {
    todos: completed.slice(completedOffset, end),
    completedNextOffset: end < completed.length ? end : null,
    completedCount: completed.length,
    planRevision: timestamp,
  };
}

export const transcriptOperations = ({ sessions, turns, clock }: MachineParts): Operations => ({
  'get-session-messages': sessionOperation(
    transcriptReadSchema.extend(planPageSchema.shape),
    (sessionId, request) => {
      const { plan, reactions } = sessions.record(sessionId);
      const { status, planRevision } = request;
      // A client that pages through the steps sends the revision of its first page, which is the
      // plan's timestamp. If the plan was replaced in between, its offsets would point into
      // another list, so the request fails before the transcript is read. Without a plan, every
      // given revision is refused.
      if (planRevision !== undefined && planRevision !== plan?.timestamp) {
        return { success: false, error: 'PLAN_REVISION_CHANGED: the agent has a new plan' };
      }
      // Without a status the whole plan is returned, with one a page of its completed steps. A
      // conversation without a plan gets no plan field.
      return {
        success: true,
        ...readTranscript(sessions.transcript(sessionId), request),
        reactions,
        ...(plan ? { plan: status ? completedSteps(plan, request) : plan } : {}),
      };
    },
  ),

  'hydrate-transcript-entries': sessionOperation(
    z.object({ messageIds: z.array(z.string()), expectedEpoch: z.number().optional() }),
    (sessionId, { messageIds, expectedEpoch }) => {
      const transcript = sessions.transcript(sessionId);
      // A mismatch is not a failure: the answer has no messages, but it does have the flag and the
      // current epoch, with which the client can start again. A request without an epoch skips the
      // comparison.
      const epochMismatch = expectedEpoch !== undefined && expectedEpoch !== transcript.epoch;
      // Ids beyond the first DETAIL_MAX_ROWS are left out without an error, so a client has to ask
      // for them separately.
      const messages = epochMismatch ? [] : readRows(transcript, messageIds.slice(0, DETAIL_MAX_ROWS));
      return { success: true, messages, epochMismatch, ledgerEpoch: transcript.epoch };
    },
  ),

  'rewind-session': sessionOperation(
    z.object({ beforeMessageId: z.string() }),
    async (sessionId, { beforeMessageId }) => {
      // The cut is passed as a function, which leaves its timing to turns.cut. Its result is the
      // number of removed rows.
      const removed = await turns.cut(sessionId, () =>
        sessions.transcript(sessionId).cutFrom(beforeMessageId),
      );
      if (removed === 0) return { success: false, error: 'message not found' };
      // Reached only after rows were removed, so an unknown message id leaves the plan as it was.
      sessions.keep(sessionId, { plan: null });
      return { success: true, removed };
    },
  ),

  'search-sessions': operation(
    z.object({ query: z.string(), limit: z.number().default(50) }),
    ({ query, limit }) => ({ success: true, ...searchSessions(sessions, query, limit) }),
  ),

  'list-session-artifacts': sessionOperation(NO_PARAMS, (sessionId) => ({
    success: true,
    artifacts: (sessions.record(sessionId).artifacts ?? []).map((artifact) => ({
      ...artifact,
      status: existsSync(artifact.canonicalPath) ? 'available' : 'missing',
    })),
  })),

  'react-to-message': sessionOperation(
    z.object({ messageId: z.string(), emoji: z.string(), remove: z.boolean().default(false) }),
    (sessionId, { messageId, emoji, remove }) => {
      // Keeps reactions to unknown messages out of the record.
      if (sessions.transcript(sessionId).indexOf(messageId) < 0) {
        return { success: false, error: 'message not found' };
      }
      const { reactions } = sessions.record(sessionId);
      const kept = withReaction(reactions, {
        messageId,
        emoji,
        actor: 'user',
        action: remove ? 'remove' : 'add',
        createdAt: new Date(clock.now()).toISOString(),
      });
      sessions.keep(sessionId, { reactions: kept });
      // The last entry counts as the reaction just made, so this depends on withReaction putting
      // it at the end.
      return { success: true, reaction: kept.at(-1) };
    },
  ),
});
