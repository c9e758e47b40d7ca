/** Removes from finished calls what only an expanded tool group shows, and puts it back once it is loaded. */
import { rememberEach } from '@/utils/remember';
import type { DisplayMessage, ToolCall, ToolCallMessage } from '../reducer/reducerTypes';
import { isInteractionRequestToolCall } from './interactionRequests';
import { isThreadDispatchToolMessage } from './toolClasses';
import { isRunningTool } from './toolGroup';
import { describeToolStep } from './toolStep';
import { answersWithInterface } from './toolTraits';

/**
 * Enough for the view of a sub-agent, which shows its last steps, and few enough to be read together with the rest of a
 * group.
 */
const SIDECHAIN_RECORDS_MAX = 100;

/** Finished calls lose their input, result and side chain and keep a short description of their step. */
export function stripCompletedToolDetails(messages: readonly DisplayMessage[]): DisplayMessage[] {
  return messages.map((message) => {
    if (message.kind !== 'tool-call' || isRunningTool(message) || !hasDetails(message)) return message;
    if (isThreadDispatchToolMessage(message) || answersWithInterface(message.tool)) return message;
    const { result, ...kept } = message.tool;
    if (isInteractionRequestToolCall(kept.name, result)) return message;
    const step = kept.step ?? describeToolStep(kept);
    // Not spread: with a rest object, that would give each copy a hidden class of its own, which slows every later
    // access.
    const stripped = { ...message, tool: Object.assign({}, kept, { step, input: {} }), children: [] };
    const sidechainRecordIds = recordIdsIn(message.children).slice(-SIDECHAIN_RECORDS_MAX);
    return sidechainRecordIds.length > 0 ? Object.assign(stripped, { sidechainRecordIds }) : stripped;
  });
}

/** Whether a finished call is here without its details: they have not loaded yet, or are too large to be kept. */
export function lacksDetails({ step, input, result }: ToolCall): boolean {
  return step !== undefined && result === undefined && Object.keys(input ?? {}).length === 0;
}

function hasDetails({ tool, children }: ToolCallMessage): boolean {
  return children.length > 0 || tool.result !== undefined || Object.keys(tool.input ?? {}).length > 0;
}

function recordIdsIn(messages: readonly DisplayMessage[]): string[] {
  const ids = messages.flatMap((message) =>
    message.kind === 'tool-call'
      ? [message.realID, message.resultRealID, ...recordIdsIn(message.children)]
      : message.realID,
  );
  return [...new Set(ids.filter((id) => id !== undefined))];
}

/**
 * Replaces the members of a group by their loaded details, under the members' ids.
 * @param details the records of the group, reduced anew: they can yield more rows than the group has
 */
export function mergeToolGroupDetails(
  members: readonly DisplayMessage[],
  details: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  const detailByMember = matchDetails(members, details);
  let changed = false;
  const merged = members.map((member) => {
    const detail = detailByMember.get(member);
    if (!detail || isRunningTool(member)) return member;
    // The records of a refused call have no end, and a detail can be loaded too early: the member stays finished.
    const shown = isRunningTool(detail) ? asCalledIn(detail)(member) : inPlaceOf(detail)(member);
    changed ||= shown !== member;
    return shown;
  });
  return changed ? merged : members;
}

/** How a detail is matched with a member, beginning with the most reliable key. */
const MATCH_KEYS: readonly ((message: DisplayMessage) => string | undefined)[] = [
  (message) => message.id,
  (message) => (message.kind === 'tool-call' ? message.tool.callId : undefined),
  (message) => message.realID && `${message.kind} ${message.realID}`,
];

/** Each detail goes to one member; members and details with the same key are paired in their order. */
function matchDetails(
  members: readonly DisplayMessage[],
  details: readonly DisplayMessage[],
): Map<DisplayMessage, DisplayMessage> {
  const matches = new Map<DisplayMessage, DisplayMessage>();
  let free = details;
  for (const keyOf of MATCH_KEYS) {
    const waiting = new Map<string, DisplayMessage[]>();
    for (const member of members) {
      const key = matches.has(member) ? undefined : keyOf(member);
      if (key) waiting.set(key, [...(waiting.get(key) ?? []), member]);
    }
    free = free.filter((detail) => {
      const member = waiting.get(keyOf(detail) ?? '')?.shift();
      if (member) matches.set(member, detail);
      return !member;
    });
  }
  return matches;
}

const asCalledIn = rememberEach((detail: DisplayMessage) =>
  rememberEach((member: DisplayMessage): DisplayMessage => {
    // What the member showed last while it ran is newer than details that were loaded before its end.
    if (detail.kind !== 'tool-call' || member.kind !== 'tool-call' || hasDetails(member)) return member;
    const { input } = detail.tool;
    return { ...member, tool: { ...member.tool, input }, children: detail.children };
  }),
);

/**
 * The user's answer to the call's request for permission may be in none of the records. Returns the same object when the
 * same details are merged again, so that their rows don't render.
 */
const inPlaceOf = rememberEach((detail: DisplayMessage) =>
  rememberEach((member: DisplayMessage): DisplayMessage => {
    const { id } = member;
    const permission = member.kind === 'tool-call' ? member.tool.permission : undefined;
    if (detail.kind === 'tool-call' && permission) {
      return { ...detail, id, tool: { ...detail.tool, permission } };
    }
    return detail.id === id ? detail : { ...detail, id };
  }),
);
