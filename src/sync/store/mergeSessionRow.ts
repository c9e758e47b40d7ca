/** How a session's incoming row meets the one that the store holds: whose word counts for each field. */
import {
  foldPermissionMode,
  NORVO_PERMISSION_MODES,
  type PermissionMode,
} from '@/sync/settings/permissionModes';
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

/** `seed` holds the choices remembered from before the restart, for machines that tell none; only a session's first row has one. */
export function mergeSessionRow(
  held: Session | undefined,
  incoming: IncomingSession,
  seed: SessionSeed = {},
): Session {
  const { thinking, thinkingAt, thinkingStatus } = reduceSnapshotBusy(held, incoming);
  const name = titleToKeep(held?.metadata?.name, incoming.metadata?.name);
  const title = titleToKeep(held?.projection?.title, incoming.projection?.title);
  // A state that could not be read must not take the open requests away.
  const { agentState, agentStateVersion } = incoming.agentState === undefined && held ? held : incoming;
  const told = toldChoices(held, incoming);
  const replaced = held?.replacedChoices;
  // Lists hold thousands of rows, and a literal that begins with a spread takes V8 ten times as long.
  return Object.assign({}, incoming, {
    presence: isSessionActive(incoming) ? 'online' : incoming.activeAt,
    thinking,
    thinkingAt,
    thinkingStatus,
    agentState: agentState ? withoutAnsweredRequests(agentState) : null,
    agentStateVersion,
    metadata: incoming.metadata && name ? { ...incoming.metadata, name } : incoming.metadata,
    projection: incoming.projection && title ? { ...incoming.projection, title } : incoming.projection,

    // What the user has typed on this device outlasts what machines and caches tell.
    draft: held?.draft || seed.draft || incoming.draft || null,
    permissionMode:
      newest(told.permissionMode, replaced?.permissionMode, held?.permissionMode) ??
      normalizePermissionMode(seed.permissionMode),
    runtimeEffort:
      newest(told.runtimeEffort, replaced?.runtimeEffort, held?.runtimeEffort) ||
      seed.runtimeEffort ||
      DEFAULT_RUNTIME_EFFORT,
    fastMode: newest(told.fastMode, replaced?.fastMode, held?.fastMode) ?? seed.fastMode ?? false,
    sandboxPolicy:
      newest(told.sandboxPolicy, replaced?.sandboxPolicy, held?.sandboxPolicy) ||
      seed.sandboxPolicy ||
      DEFAULT_SANDBOX_POLICY,
    replacedChoices: replaced && stillReplaced(replaced, told),

    promptSuggestions: incoming.promptSuggestions ?? held?.promptSuggestions,
    latestUsage: incoming.latestUsage ?? held?.latestUsage,
    contextTokens: incoming.contextTokens ?? held?.contextTokens,
    contextWindowTokens: incoming.contextWindowTokens ?? held?.contextWindowTokens,
    autoCompactTokenLimit: incoming.autoCompactTokenLimit ?? held?.autoCompactTokenLimit,
    lastTurnError: incoming.lastTurnError ?? held?.lastTurnError ?? false,
    unread: incoming.unread ?? held?.unread ?? false,
    activeSubagentCount: incoming.activeSubagentCount ?? held?.activeSubagentCount ?? 0,
    backgroundRunCount: incoming.backgroundRunCount ?? held?.backgroundRunCount ?? 0,

    // For these, null is an answer: there is none any more.
    goal: mergeGoal(held?.goal, incoming.goal),
    goalStatus: given(incoming.goalStatus, held?.goalStatus),
    lastReplyTurnId: given(incoming.lastReplyTurnId, held?.lastReplyTurnId),
    lastMessagePreview: mergePreview(held?.lastMessagePreview, incoming.lastMessagePreview),
  });
}

/** How the agent runs, as far as the row has it from the machine. Another device may have changed it. */
function toldChoices(held: Session | undefined, incoming: IncomingSession): RuntimeChoices {
  const { metadata, permissionMode, runtimeEffort, fastMode, sandboxPolicy } = incoming;
  // A mode of a newer machine shows as it is called: the one from before would not be true any more.
  const ownMode = normalizePermissionMode(permissionMode) ?? (permissionMode || undefined);
  const metadataMode =
    normalizePermissionMode(metadata?.permissionMode) ?? (metadata?.permissionMode || undefined);
  // Some changes come as new metadata, laid over the held row.
  const isInMetadata =
    !!held &&
    permissionMode === held.permissionMode &&
    metadata?.permissionMode !== held.metadata?.permissionMode;
  const isHeldRow = !!held?.replacedChoices && incoming.replacedChoices === held.replacedChoices;
  if (isHeldRow) return { permissionMode: isInMetadata ? metadataMode : undefined };
  return {
    permissionMode: isInMetadata ? (metadataMode ?? ownMode) : (ownMode ?? metadataMode),
    runtimeEffort: runtimeEffort || undefined,
    fastMode: fastMode ?? undefined,
    sandboxPolicy: sandboxPolicy || undefined,
  };
}

/** The machine's word counts. Until it has heard of a choice made here, it goes on telling what that choice replaced. */
function newest<Value>(
  told: Value | undefined,
  replaced: Value | undefined,
  held: Value | undefined,
): Value | undefined {
  return told === undefined || told === replaced ? held : told;
}

function stillReplaced(replaced: RuntimeChoices, told: RuntimeChoices): RuntimeChoices {
  return {
    permissionMode: unlessHeard(replaced.permissionMode, told.permissionMode),
    runtimeEffort: unlessHeard(replaced.runtimeEffort, told.runtimeEffort),
    fastMode: unlessHeard(replaced.fastMode, told.fastMode),
    sandboxPolicy: unlessHeard(replaced.sandboxPolicy, told.sandboxPolicy),
  };
}

function unlessHeard<Value>(replaced: Value | undefined, told: Value | undefined): Value | undefined {
  return told === undefined || told === replaced ? replaced : undefined;
}

function given<T>(incoming: T | null | undefined, held: T | null | undefined): T | null {
  return (incoming === undefined ? held : incoming) ?? null;
}

/** A machine may tell of a request as open that it has already told to be completed. */
function withoutAnsweredRequests(agentState: AgentState): AgentState {
  const { requests, completedRequests } = agentState;
  if (!requests || !completedRequests) return agentState;
  const open = Object.entries(requests).filter(([id]) => !Object.hasOwn(completedRequests, id));
  return open.length === Object.keys(requests).length
    ? agentState
    : { ...agentState, requests: Object.fromEntries(open) };
}

/** A machine that lags behind still calls a conversation new that has got its title. */
function titleToKeep(
  held: string | null | undefined,
  incoming: string | null | undefined,
): string | null | undefined {
  return isUntitledChatSentinel(incoming) && held && !isUntitledChatSentinel(held) ? held : null;
}

function mergeGoal(held: Session['goal'] | undefined, incoming: unknown): Session['goal'] {
  if (incoming === undefined) return held ?? null;
  // Most sessions have no goal, and a refusal by the schema costs more than all the rest of a row.
  if (incoming === null) return null;
  const goal = parseGoalState(incoming);
  return held && goalStateEqual(held, goal) ? held : goal;
}

function mergePreview(
  held: MessagePreview | null | undefined,
  incoming: MessagePreview | null | undefined,
): MessagePreview | null {
  const isSame =
    held && incoming && held.text === incoming.text && held.at === incoming.at && held.seq === incoming.seq;
  return isSame ? held : given(incoming, held);
}
