/** What a machine reports of its sessions: the lists, single sessions, and the messages and artifacts in them. */
import { z } from 'zod';
import { errorText } from '@/utils/errorText';
import { lenient, listOf, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { refusalError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { classifyGetSessionPayload, type SessionProbeResult } from '../sessionExistence';
import { machineHasCapability, SESSION_SEARCH_CAPABILITY } from '../socket/daemonCapabilities';
import type { IncomingSession, SessionArtifact } from '../store/types';
import { persistedSessionArtifact } from '../transcript/records/recordReaders';
import { normalizeTodosForState } from '../transcript/reducer/livePlan';
import { askMachine, askMachineForList, foldFailure, requireMachineId, unwrapOrThrow } from './envelope';
import { LIST_RPC_OMIT } from './listRpcProjection';
import { readSessionRow } from './sessionRow';

/** Empty while the machine can't be read. */
export function machineListSessions(machineId: string): Promise<IncomingSession[]> {
  return foldFailure(
    () => machineListSessionsOrThrow(machineId),
    () => [],
  );
}

export async function machineListSessionsOrThrow(machineId: string): Promise<IncomingSession[]> {
  const omit = LIST_RPC_OMIT['list-sessions'];
  return readSessions(
    await askMachineForList(machineId, 'list-sessions', 'sessions', {}, { omit }),
    machineId,
  );
}

export async function machineListArchivedSessionsStrict(machineId: string): Promise<IncomingSession[]> {
  return readSessions(await askMachineForList(machineId, 'list-archived-sessions', 'sessions'), machineId);
}

/** Null when the machine does not know the session. */
export async function machineGetSession(
  machineId: string,
  sessionId: string,
): Promise<IncomingSession | null> {
  const result = await askForSession(machineId, sessionId);
  if (result.kind === 'unknown') throw new Error(result.reason);
  return result.kind === 'found' ? readSessionRow(result.session, machineId) : null;
}

export async function machineProbeSession(machineId: string, sessionId: string): Promise<SessionProbeResult> {
  try {
    return await askForSession(machineId, sessionId);
  } catch (error) {
    return { kind: 'unknown', machineId, reason: errorText(error) };
  }
}

const SearchHitSchema = z.looseObject({
  messageId: z.string(),
  /** "user", "agent" or "external". */
  kind: z.string().catch(''),
  /** Who delivered an external message. */
  source: optionalText,
  /** A text or a number that reads as a date. */
  timestamp: lenient(z.union([z.string(), z.number()])),
  snippet: z.string().catch(''),
});

const SearchResultSchema = z.looseObject({
  sessionId: z.string(),
  title: z.string().catch(''),
  archived: z.boolean().catch(false),
  /** All matches; `hits` holds those that the machine chose to send. */
  hitCount: z.number().catch(0),
  hits: listOf(SearchHitSchema),
});

export type SessionSearchHit = z.infer<typeof SearchHitSchema>;
export type SessionSearchResult = z.infer<typeof SearchResultSchema>;

export type SessionSearchAnswer = {
  results: SessionSearchResult[];
  /** The machine stopped early: older matches are missing. */
  truncated: boolean;
  scannedSessions: number;
};

export async function machineSearchSessions(
  machineId: string,
  query: { query: string; limit?: number },
): Promise<SessionSearchAnswer> {
  const answer = unwrapOrThrow(
    await askMachine(machineId, 'search-sessions', query),
    'search-sessions failed',
  );
  const { results, truncated, scannedSessions } = answer;
  return {
    results: readRows(results, SearchResultSchema),
    truncated: truncated === true,
    scannedSessions: typeof scannedSessions === 'number' ? scannedSessions : 0,
  };
}

export function machineSupportsSessionSearch(machineId: string | null | undefined): boolean {
  return machineHasCapability(machineId, SESSION_SEARCH_CAPABILITY);
}

const MessageTextSchema = z.object({
  id: z.string(),
  role: z.string(),
  text: z.string(),
  createdAt: z.number(),
});

export type SessionMessageText = Omit<z.infer<typeof MessageTextSchema>, 'id'>;

/** Null when no message came. */
export async function machineGetSessionMessageText(
  machineId: string,
  sessionId: string,
  messageId: string,
): Promise<SessionMessageText | null> {
  const { messages } = unwrapOrThrow(
    await askMachine(machineId, 'get-session-messages', { sessionId, messageIds: [messageId] }),
    'get-session-messages failed',
  );
  const rows = readRows(messages, MessageTextSchema);
  const row = rows.find(({ id }) => id === messageId) ?? rows[0];
  return row ? { role: row.role, text: row.text, createdAt: row.createdAt } : null;
}

const NewestMessageSchema = z.object({
  seq: optionalNumber,
  text: optionalText,
  role: optionalText,
  createdAt: optionalNumber,
});

export type NewestMessage = z.infer<typeof NewestMessageSchema>;

/** For machines whose lists lack the last message of each conversation. */
export async function machineGetNewestMessages(
  machineId: string,
  sessionId: string,
  limit: number,
): Promise<NewestMessage[]> {
  const { messages } = unwrapOrThrow(
    await askMachine(machineId, 'get-session-messages', { sessionId, limit, offset: 0 }),
    'get-session-messages failed',
  );
  return readRows(messages, NewestMessageSchema);
}

const COMPLETED_TODOS_PAGE = 50;

const CompletedTodosSchema = z.object({
  todos: z.unknown(),
  completedNextOffset: optionalNumber,
  /** Goes back with the request for the next page, which fails when the plan has changed since. */
  planRevision: z.unknown(),
  completedCount: z.number(),
});

/** A page of the steps that an agent has finished. Null for a machine that only sends its whole plan. */
export async function machineGetCompletedTodos(
  machineId: string,
  sessionId: string,
  { offset, planRevision }: { offset: number; planRevision: unknown },
) {
  const params = {
    sessionId,
    limit: 1,
    offset: 0,
    status: 'completed',
    completedOffset: offset,
    completedLimit: COMPLETED_TODOS_PAGE,
    planRevision,
  };
  const answer = await askMachine(machineId, 'get-session-messages', params);
  const { data: plan } = CompletedTodosSchema.safeParse(unwrapOrThrow(answer, 'History unavailable').plan);
  if (!plan) return null;
  return {
    rows: normalizeTodosForState(plan.todos) ?? [],
    nextOffset: plan.completedNextOffset ?? null,
    planRevision: plan.planRevision,
    count: plan.completedCount,
  };
}

/** Takes the message and all that follows it out of the transcript; gives how many messages went. */
export async function machineRewindSession(
  machineId: string,
  sessionId: string,
  messageId: string,
): Promise<number> {
  const params = { sessionId, beforeMessageId: messageId };
  const answer = await askMachine(machineId, 'rewind-session', params);
  const { removed } = unwrapOrThrow(answer, 'rewind-session failed');
  return typeof removed === 'number' ? removed : 0;
}

/** The files that the session's agents made or changed. */
export async function listSessionArtifacts(sessionId: string): Promise<SessionArtifact[]> {
  const machineId = requireMachineId(sessionId);
  const { success, error, artifacts } = await askMachine(machineId, 'list-session-artifacts', { sessionId });
  if (success !== true || !Array.isArray(artifacts)) {
    throw refusalError(error || 'list-session-artifacts failed');
  }
  return artifacts.flatMap((artifact) => persistedSessionArtifact(sessionId, { artifact }) ?? []);
}

async function askForSession(machineId: string, id: string): Promise<SessionProbeResult> {
  return classifyGetSessionPayload(machineId, await apiSocket.machineRPC(machineId, 'get-session', { id }));
}

function readSessions(rows: readonly unknown[], machineId: string): IncomingSession[] {
  return rows.flatMap((row) => readSessionRow(row, machineId) ?? []);
}
