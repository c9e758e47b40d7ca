/**
 * Reads a session as a machine sends it. Machines of many versions do, so a field that can't be read counts as
 * missing, and only a row without an id is left out. Lists hold thousands of rows, so their fields are checked in
 * place, which is faster than a schema.
 */
import { withoutAnswer } from '@/utils/hiddenValues';
import { isJsonObject } from '@/utils/json';
import { type AgentState, AgentStateSchema } from '../session/agentState';
import { type Metadata, MetadataSchema } from '../session/sessionMetadata';
import type { IncomingSession } from '../store/types';
import {
  anything,
  closedRecord,
  flag,
  listOf,
  number,
  oneOf,
  openRecord,
  REFUSED,
  type Reader,
  text,
} from '../transcript/records/fieldReaders';

/** The path of a session that reports none: lists show it under the home folder of its machine. */
const UNKNOWN_PATH = '~';

const or = <T, D>(read: Reader<T>, otherwise: D): Reader<T | D> => {
  return (value) => {
    const field = read(value);
    return field === REFUSED ? otherwise : field;
  };
};
const maybe = <T>(read: Reader<T>) => or(read, undefined);
/** For fields in which null has a meaning of its own. */
const maybeNull = <T>(read: Reader<T>): Reader<T | null | undefined> => {
  const readGiven = maybe(read);
  return (value) => (value === null ? null : readGiven(value));
};

const readProjection = openRecord({
  title: maybeNull(text),
  surface: maybeNull(openRecord({ kind: maybeNull(text) })),
  /** Read as a whole: when one of these flags is missing, the session's kind decides about all of them. */
  visibility: maybeNull(
    openRecord({
      showInHistory: flag,
      showInWorkItems: flag,
      showInBackgroundRuns: flag,
      archived: flag,
      ephemeral: flag,
    }),
  ),
  lineage: maybeNull(
    openRecord({
      kind: maybeNull(text),
      parentThreadId: maybeNull(text),
      forkPoint: maybeNull(openRecord({ messageId: maybeNull(text), boundary: maybeNull(text) })),
    }),
  ),
  runtime: maybeNull(openRecord({ kind: maybeNull(text), sessionInternal: maybeNull(flag) })),
  legacy: maybeNull(openRecord({ ownerSessionId: maybeNull(text) })),
});

/** Null without a state, undefined for one that can't be read: the store then keeps its current one. */
const readAgentState: Reader<AgentState | null | undefined> = (value) =>
  value === undefined || value === null ? null : AgentStateSchema.safeParse(value).data;

const excerpt: Reader<string> = (value) => {
  const read = text(value);
  return read === REFUSED ? read : withoutAnswer(read);
};

const readRow = openRecord({
  id: text,
  seq: or(number, 0),
  createdAt: or(number, 0),
  updatedAt: or(number, 0),
  active: or(flag, false),
  activeAt: or(number, 0),
  connected: maybe(flag),
  metadata: anything,
  metadataVersion: maybe(number),
  agentState: readAgentState,
  agentStateVersion: maybe(number),
  projection: maybeNull(readProjection),
  presence: maybe(number),
  thinking: maybe(flag),
  thinkingAt: maybe(number),
  thinkingStatus: maybe(oneOf('compressing', 'requires_action')),
  draft: maybe(text),
  permissionMode: maybe(text),
  runtimeEffort: maybe(text),
  fastMode: maybe(flag),
  sandboxPolicy: maybe(text),
  promptSuggestions: maybe(listOf(text)),
  latestUsage: maybe(
    closedRecord({
      inputTokens: number,
      outputTokens: number,
      cacheCreation: number,
      cacheRead: number,
      contextSize: number,
      timestamp: number,
    }),
  ),
  contextTokens: maybe(number),
  contextWindowTokens: maybe(number),
  autoCompactTokenLimit: maybe(number),
  compressionThreshold: maybe(number),
  goalStatus: maybeNull(text),
  lastTurnError: maybe(flag),
  unread: maybe(flag),
  lastReplyTurnId: maybeNull(text),
  activeSubagentCount: maybe(number),
  backgroundRunCount: maybe(number),
  lastMessagePreview: maybeNull(closedRecord({ text: excerpt, at: number, seq: number })),
  lastUserMessageAt: maybe(number),
  source: maybe(text),
  ownerSessionId: maybe(text),
  parentSessionId: maybe(text),
  wobbaId: maybe(text),
});

/** Null for a value that is no session. */
export function readSessionRow(value: unknown, machineId: string): IncomingSession | null {
  const row = readRow(value);
  if (row === REFUSED || !row.id) return null;
  return { ...row, metadata: readMetadata(row.metadata, machineId) };
}

export function readMetadata(value: unknown, machineId: string): Metadata {
  const given = isJsonObject(value) ? value : {};
  // Nearly every record passes as it came, and is checked several times faster than a copy.
  const asGiven = MetadataSchema.safeParse(given);
  if (asGiven.data?.machineId) return asGiven.data;

  const known = { path: UNKNOWN_PATH, host: machineId, machineId };
  const whole = MetadataSchema.safeParse({ ...known, ...given });
  if (whole.success) return whole.data;
  // One field in a form that this app doesn't know must not cost the session its name and its place.
  const unread = new Set(whole.error.issues.map(({ path: [field] }) => field));
  const readable = Object.entries(given).filter(([field]) => !unread.has(field));
  return MetadataSchema.parse({ ...known, ...Object.fromEntries(readable) });
}
