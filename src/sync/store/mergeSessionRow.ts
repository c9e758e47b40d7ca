/** Merges a session's incoming row into the store's current one: for each field it decides which value wins. */
import {
  foldPermissionMode,
  NORVO_PERMISSION_MODES,
  type PermissionMode,
} from '@/sync/settings/permissionModes';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { AgentState } from '../session/agentState';
import { goalStateEqual, parseGoalState } from '../session/goalState';
import { reduceSnapshotBusy } from '../session/sessionActivity';
import { isSessionActive } from '../session/sessionPresentation';
import { isUntitledChatSentinel } from '../session/untitledChat';
import { DEFAULT_RUNTIME_EFFORT, DEFAULT_SANDBOX_POLICY, type SessionSeed } from './preferenceSeeds';
import type { IncomingSession, MessagePreview, RuntimeChoices, Session } from './types';

const KNOWN_PERMISSION_MODES: ReadonlySet<unknown> = new Set([
  ...NORVO_PERMISSION_MODES,
  'auto',
  'dontAsk',
  'read-only',
  'safe-yolo',
  'yolo',
]);

export function normalizePermissionMode(mode: string | null | undefined): PermissionMode | undefined {
  return KNOWN_PERMISSION_MODES.has(mode) ? foldPermissionMode(mode) : undefined;
}

/**
 * `seed` has the choices that this device remembers from before a restart, for machines that don't report them. Only a
 * session's first row has one.
 */
export function mergeSessionRow(
  current: Session | undefined,
  incoming: IncomingSession,
  seed: SessionSeed = {},
): Session {
  const { thinking, thinkingAt, thinkingStatus } = reduceSnapshotBusy(current, incoming);
  const name = titleToKeep(current?.metadata?.name, incoming.metadata?.name);
  const title = titleToKeep(current?.projection?.title, incoming.projection?.title);
  // A state that could not be read must not take the open requests away.
  const { agentState, agentStateVersion } = incoming.agentState === undefined && current ? current : incoming;
  const reported = reportedChoices(current, incoming);
  const replaced = current?.replacedChoices;
  // Lists hold thousands of rows, and a literal that begins with a spread takes V8 ten times as long.
  return Object.assign({}, incoming, {
    presence: isSessionActive(incoming) ? 'online' : incoming.activeAt,
    thinking,
    thinkingAt,
    thinkingStatus,
    agentState: agentState ? withoutAnsweredRequests(agentState) : null,
    metadata: incoming.metadata && name ? { ...incoming.metadata, name } : incoming.metadata,
    // Older machines send no versions.
    agentStateVersion: agentStateVersion ?? current?.agentStateVersion ?? 0,
    metadataVersion: incoming.metadataVersion ?? current?.metadataVersion ?? 0,
    projection: incoming.projection && title ? { ...incoming.projection, title } : incoming.projection,

    // What the user has typed on this device wins over the drafts of machines and caches.
    draft: current?.draft || seed.draft || incoming.draft || null,
    permissionMode:
      newest(reported.permissionMode, replaced?.permissionMode, current?.permissionMode) ??
      normalizePermissionMode(seed.permissionMode),
    runtimeEffort:
      newest(reported.runtimeEffort, replaced?.runtimeEffort, current?.runtimeEffort) ||
      seed.runtimeEffort ||
      DEFAULT_RUNTIME_EFFORT,
    fastMode: newest(reported.fastMode, replaced?.fastMode, current?.fastMode) ?? seed.fastMode ?? false,
    sandboxPolicy:
      newest(reported.sandboxPolicy, replaced?.sandboxPolicy, current?.sandboxPolicy) ||
      seed.sandboxPolicy ||
      DEFAULT_SANDBOX_POLICY,
    replacedChoices: replaced && stillReplaced(replaced, reported),

    promptSuggestions: incoming.promptSuggestions ?? current?.promptSuggestions,
    latestUsage: incoming.latestUsage ?? current?.latestUsage,
    contextTokens: incoming.contextTokens ?? current?.contextTokens,
    contextWindowTokens: incoming.contextWindowTokens ?? current?.contextWindowTokens,
    autoCompactTokenLimit: incoming.autoCompactTokenLimit ?? current?.autoCompactTokenLimit,
    lastTurnError: incoming.lastTurnError ?? current?.lastTurnError ?? false,
    unread: incoming.unread ?? current?.unread ?? false,
    activeSubagentCount: incoming.activeSubagentCount ?? current?.activeSubagentCount ?? 0,
    backgroundRunCount: incoming.backgroundRunCount ?? current?.backgroundRunCount ?? 0,

    // For these fields, null is a value: there is none any more.
    goal: mergeGoal(current?.goal, incoming.goal),
    goalStatus: given(incoming.goalStatus, current?.goalStatus),
    lastReplyTurnId: given(incoming.lastReplyTurnId, current?.lastReplyTurnId),
    lastMessagePreview: mergePreview(current?.lastMessagePreview, incoming.lastMessagePreview),
  });
}

/**
 * The incoming row, with the current metadata and agent state where these may be newer.
 * @param rowsAtRequestStart for a row requested from its machine; a row without them was pushed
 */
export function withNewestRecords(
  current: Session,
  row: IncomingSession,
  rowsAtRequestStart: ReadonlyMap<string, Session> | undefined,
): IncomingSession {
  const { metadata, metadataVersion, agentState, agentStateVersion } = current;
  // Each machine counts its versions by itself.
  if (!metadata?.machineId || metadata.machineId !== row.metadata?.machineId) return row;

  const before = rowsAtRequestStart?.get(row.id);
  const isOvertaken = (
    record: 'metadata' | 'agentState',
    version: 'metadataVersion' | 'agentStateVersion',
  ) => {
    const isLower = (row[version] ?? current[version]) < current[version];
    if (!rowsAtRequestStart) return isLower;
    // If nothing has arrived since the request, the answer is newer, also from an agent that counts from 1 again.
    const isUnchanged =
      before?.[version] === current[version] && plainDataEqual(before[record], current[record]);
    const isFromBefore = (row[version] ?? before?.[version]) === before?.[version];
    return !isUnchanged && (isLower || isFromBefore);
  };
  const withMetadata = isOvertaken('metadata', 'metadataVersion')
    ? { ...row, metadata, metadataVersion }
    : row;
  return isOvertaken('agentState', 'agentStateVersion')
    ? { ...withMetadata, agentState, agentStateVersion }
    : withMetadata;
}

/** The runtime choices that the machine reports with this row. Another device may have changed them. */
function reportedChoices(current: Session | undefined, incoming: IncomingSession): RuntimeChoices {
  const { metadata, permissionMode, runtimeEffort, fastMode, sandboxPolicy } = incoming;
  // An unknown mode of a newer machine is shown by its own name, since the previous mode no longer applies.
  const ownMode = normalizePermissionMode(permissionMode) ?? (permissionMode || undefined);
  const metadataMode =
    normalizePermissionMode(metadata?.permissionMode) ?? (metadata?.permissionMode || undefined);
  // Some changes arrive as new metadata, merged into the current row.
  const isInMetadata =
    !!current &&
    permissionMode === current.permissionMode &&
    metadata?.permissionMode !== current.metadata?.permissionMode;
  const isCurrentRow = !!current?.replacedChoices && incoming.replacedChoices === current.replacedChoices;
  if (isCurrentRow) return { permissionMode: isInMetadata ? metadataMode : undefined };
  return {
    permissionMode: isInMetadata ? (metadataMode ?? ownMode) : (ownMode ?? metadataMode),
    runtimeEffort: runtimeEffort || undefined,
    fastMode: fastMode ?? undefined,
    sandboxPolicy: sandboxPolicy || undefined,
  };
}

/**
 * The machine's value wins. But until it has received a choice made here, it still reports the value that this choice
 * replaced.
 */
function newest<Value>(
  reported: Value | undefined,
  replaced: Value | undefined,
  current: Value | undefined,
): Value | undefined {
  return reported === undefined || reported === replaced ? current : reported;
}

function stillReplaced(replaced: RuntimeChoices, reported: RuntimeChoices): RuntimeChoices {
  return {
    permissionMode: unlessReported(replaced.permissionMode, reported.permissionMode),
    runtimeEffort: unlessReported(replaced.runtimeEffort, reported.runtimeEffort),
    fastMode: unlessReported(replaced.fastMode, reported.fastMode),
    sandboxPolicy: unlessReported(replaced.sandboxPolicy, reported.sandboxPolicy),
  };
}

function unlessReported<Value>(replaced: Value | undefined, reported: Value | undefined): Value | undefined {
  return reported === undefined || reported === replaced ? replaced : undefined;
}

function given<T>(incoming: T | null | undefined, current: T | null | undefined): T | null {
  return (incoming === undefined ? current : incoming) ?? null;
}

/** A machine may still list a request as open that it has already reported as completed. */
function withoutAnsweredRequests(agentState: AgentState): AgentState {
  const { requests, completedRequests } = agentState;
  if (!requests || !completedRequests) return agentState;
  const open = Object.entries(requests).filter(([id]) => !Object.hasOwn(completedRequests, id));
  return open.length === Object.keys(requests).length
    ? agentState
    : { ...agentState, requests: Object.fromEntries(open) };
}

/** A machine that lags behind may still send the placeholder title of a conversation that has got a real one. */
function titleToKeep(
  current: string | null | undefined,
  incoming: string | null | undefined,
): string | null | undefined {
  return isUntitledChatSentinel(incoming) && current && !isUntitledChatSentinel(current) ? current : null;
}

function mergeGoal(current: Session['goal'] | undefined, incoming: unknown): Session['goal'] {
  if (incoming === undefined) return current ?? null;
  // Most sessions have no goal, and a failed schema check costs more than all the rest of a row.
  if (incoming === null) return null;
  const goal = parseGoalState(incoming);
  return current && goalStateEqual(current, goal) ? current : goal;
}

function mergePreview(
  current: MessagePreview | null | undefined,
  incoming: MessagePreview | null | undefined,
): MessagePreview | null {
  const isSame =
    current &&
    incoming &&
    current.text === incoming.text &&
    current.at === incoming.at &&
    current.seq === incoming.seq;
  return isSame ? current : given(incoming, current);
}
