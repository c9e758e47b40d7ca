/**
 * Reads what a transcript record says about its session, apart from the conversation: tasks, usage, suggestions,
 * artifacts.
 */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { lenient, optionalNumber, optionalText } from '@/utils/lenient';
import { readPersistedAttachments } from '../../attachments/persistedAttachment';
import type { SessionArtifact, TaskLifecycleEntry } from '../../store/types';
import type { UsageSnapshot } from '../reducer/reducerTypes';
import type { PersistedRow } from './persistedRows';
import type { RawRecord } from './rawRecord';

/**
 * The values are unknown on purpose: a reader has to check the type of a field before using it.
 */
type Data = Readonly<Record<string, unknown>>;

/** Null for a record that is not about a task. `at` is the record's time, here and below. */
export function extractTaskLifecycleEntry(record: RawRecord, at: number): TaskLifecycleEntry | null {
  if (record.role !== 'agent') return null;
  const { content } = record;
  // Both kinds of content carry turn records of the same shape, so one switch serves them.
  if (content.type !== 'acp' && content.type !== 'codex') return null;
  const { data } = content;
  switch (data.type) {
    case 'task_started':
      return taskEntry(data, { state: 'running', updatedAt: at, startedAt: at, ...taskTexts(data) });
    case 'task_complete': {
      // A status that is missing or not a string counts as completed. Any other word is an error:
      // "Failed " becomes "failed" and gives `error`, and so does a blank string, because `??`
      // replaces only null and undefined.
      const status = textOrNull(data.status)?.trim().toLowerCase() ?? 'completed';
      return taskEntry(data, {
        state: status === 'completed' ? 'completed' : 'error',
        updatedAt: at,
        completedAt: at,
        summary: textOrNull(data.summary),
        ...taskTexts(data),
      });
    }
    case 'turn_aborted':
      // No texts are read here, so `description`, `taskType` and `summary` are absent from the
      // entry, not null.
      return taskEntry(data, { state: 'error', updatedAt: at, completedAt: at });
    default:
      return null;
  }
}

/**
 * Trims the id so that " t1 " and "t1" name the same task. A missing or blank id gives null,
 * whatever the record's type.
 */
function taskEntry(data: Data, entry: Omit<TaskLifecycleEntry, 'taskId'>): TaskLifecycleEntry | null {
  const taskId = textOrNull(data.id)?.trim();
  return taskId ? { taskId, ...entry } : null;
}

/**
 * Accepts the task type in two spellings; `taskType` wins if both are strings.
 */
function taskTexts(data: Data): Pick<TaskLifecycleEntry, 'description' | 'taskType'> {
  return {
    description: textOrNull(data.description),
    taskType: textOrNull(data.taskType) ?? textOrNull(data.task_type),
  };
}

/** How full the context window is. */
export type ContextUsage = {
  contextTokens: number;
  /**
   * Absent when the record gave no positive limit, so 0 never stands for an unknown window.
   */
  contextWindowTokens?: number;
  autoCompactTokenLimit?: number;
  timestamp: number;
};

/**
 * Input and output counts are required, and null is returned without either. Cache counts are
 * optional and default to 0.
 */
export function normalizeTokenCountPayload(data: Data, at: number): UsageSnapshot | null {
  const inputTokens = numberOrNull(data.input_tokens);
  const outputTokens = numberOrNull(data.output_tokens);
  if (inputTokens === null || outputTokens === null) return null;
  const cacheCreation = numberOrNull(data.cache_creation_input_tokens) ?? 0;
  const cacheRead = numberOrNull(data.cache_read_input_tokens) ?? 0;
  // Output is left out: 10 read, 3 from the cache and 5 written make a context of 13.
  const contextSize = inputTokens + cacheCreation + cacheRead;
  return { inputTokens, outputTokens, cacheCreation, cacheRead, contextSize, timestamp: at };
}

export function normalizeContextUsagePayload(data: Data, at: number): ContextUsage | null {
  const contextTokens = numberOrNull(data.total_tokens);
  // Zero is a valid reading, that of an empty context; a negative number refuses the payload.
  if (contextTokens === null || contextTokens < 0) return null;
  // The fallback 0 fails the test below, so a missing, zero or negative limit leaves its key out
  // of the result.
  const contextWindowTokens = numberOrNull(data.max_tokens) ?? 0;
  const autoCompactTokenLimit = numberOrNull(data.auto_compact_token_limit) ?? 0;
  return {
    contextTokens,
    ...(contextWindowTokens > 0 && { contextWindowTokens }),
    ...(autoCompactTokenLimit > 0 && { autoCompactTokenLimit }),
    timestamp: at,
  };
}

export type UsageUpdate =
  { kind: 'token-count'; usage: UsageSnapshot } | { kind: 'context-usage'; usage: ContextUsage };

/** Keeps the newest update of each kind, in the order in which they came. */
export function collapsePersistedUsageUpdates(updates: readonly UsageUpdate[]): UsageUpdate[] {
  const newest = new Map<UsageUpdate['kind'], UsageUpdate>();
  for (const update of updates) {
    // On equal times the later update in the list wins, since only a strictly newer one makes the
    // next stale.
    if (!isStaleUsage(newest.get(update.kind)?.usage, update.usage)) newest.set(update.kind, update);
  }
  // Filtering by identity keeps the original positions. Context at 5, tokens at 3 and context at 4
  // give the first two, in that order.
  return updates.filter((update) => newest.get(update.kind) === update);
}

/**
 * With nothing held yet, no update is stale. Equal times aren't stale either, so a record read
 * again at the same time is accepted.
 */
export function isStaleUsage(
  current: { timestamp: number } | null | undefined,
  next: { timestamp: number },
): boolean {
  return current != null && current.timestamp > next.timestamp;
}

/** Undefined means no change; an empty list clears the suggestions. */
export function normalizePromptSuggestions(value: unknown): string[] | undefined {
  if (!Array.isArray(value)) return undefined;
  // Blank and non-text entries become an empty list, which `flatMap` dissolves: " Go on ", 3 and "
  // " leave just "Go on".
  return value.flatMap((suggestion) => textOrNull(suggestion)?.trim() || []);
}

/** Null for an artifact that belongs to another session, or has no id or path. */
export function persistedSessionArtifact(sessionId: string, data: Data): SessionArtifact | null {
  const { artifact } = data;
  if (!isJsonObject(artifact) || artifact.sessionId !== sessionId) return null;
  const { id, canonicalPath, updatedAtMs, toolCallId } = artifact;
  if (typeof id !== 'string' || typeof canonicalPath !== 'string') return null;
  // The spread comes first so that the checked values below override the raw ones, while fields
  // not named here pass through unchecked. A time that can't be read becomes 0 and thus loses to
  // any positive one when merged.
  return {
    ...artifact,
    id,
    sessionId,
    canonicalPath,
    updatedAtMs: numberOrNull(updatedAtMs) ?? 0,
    modifiedAtMs: numberOrNull(artifact.modifiedAtMs) ?? undefined,
    toolCallId: textOrNull(toolCallId) ?? undefined,
    operation: textOrNull(artifact.operation) ?? undefined,
    displayPath: textOrNull(artifact.displayPath) ?? undefined,
    byteSize: numberOrNull(artifact.byteSize) ?? undefined,
  };
}

/**
 * Holds one entry per id. The same array is returned if the artifact is older or identical, so
 * callers can tell by identity that nothing changed.
 */
export function mergePersistedSessionArtifact(
  artifacts: readonly SessionArtifact[],
  artifact: SessionArtifact,
): readonly SessionArtifact[] {
  const existing = artifacts.find(({ id }) => id === artifact.id);
  if (existing) {
    const isOlder = artifact.updatedAtMs < existing.updatedAtMs;
    // At equal times a different content still replaces the entry. The comparison depends on key
    // order, and keys set to undefined don't count in it.
    if (isOlder || JSON.stringify(artifact) === JSON.stringify(existing)) return artifacts;
  }
  // A replaced artifact moves to the end of the list.
  return [...artifacts.filter((other) => other !== existing), artifact];
}

/** For each artifact, the tool calls that made or touched it. */
export type ArtifactCalls = ReadonlyMap<string, readonly string[]>;

/**
 * Returns the map it was given when there is no tool call or the call is already noted; otherwise
 * a copy, so holders of the old map see no change.
 */
export function recordArtifactCall(
  calls: ArtifactCalls,
  { id, toolCallId }: Pick<SessionArtifact, 'id' | 'toolCallId'>,
): ArtifactCalls {
  const known = calls.get(id) ?? [];
  if (!toolCallId || known.includes(toolCallId)) return calls;
  return new Map(calls).set(id, [...known, toolCallId]);
}

/**
 * Only the plain fields can refuse a row. Attachments are taken as unknown and read separately,
 * and a reply that can't be read is dropped.
 */
const AppendedRowSchema = z.object({
  id: z.string(),
  seq: optionalNumber,
  createdAt: z.number(),
  role: z.enum(['assistant', 'user']),
  text: z.string(),
  attachments: z.unknown().optional(),
  replyTo: lenient(z.object({ messageId: optionalText, excerpt: z.string() })),
});

/** Reads a row that was pushed as it was appended; null for anything else. */
export function parseAppendedLocalSessionMessage(value: unknown): PersistedRow | null {
  const row = AppendedRowSchema.safeParse(value).data;
  if (!row) return null;
  const attachments = readPersistedAttachments(row.attachments);
  // An empty list becomes undefined, so a row without usable attachments looks the same whether or
  // not it sent a list.
  return { ...row, attachments: attachments.length > 0 ? attachments : undefined };
}

/**
 * Keeps empty and blank strings; callers for which blank means missing must trim and test for
 * themselves.
 */
function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}

/**
 * Refuses NaN and the infinities, which would spoil sums and comparisons, and also digits in a
 * string.
 */
function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}
