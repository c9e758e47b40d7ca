/** Folds runs of the agent's working steps into one row, and the images made on the way into a strip. */
import type { AgentTextMessage, DisplayMessage, ToolState } from '../reducer/reducerTypes';
import { isCollapsibleToolMessage, isThinkingMessage, toolNameOf } from './toolClasses';
import { describeToolStep, sameToolStep, type ToolStep } from './toolStep';

/** A stored record from which members of a group were made. */
export type PersistedMessageUnit = {
  primaryId: string;
  /** The records that show the unit in full, the primary one first. */
  dependencyIds: string[];
};

export type ToolGroupSummary = {
  thinking: number;
  fileOps: number;
  searches: number;
  edits: number;
  shell: number;
  browser: number;
  memory: number;
  other: number;
  /** All members, including those that no other field counts. */
  total: number;
};

export type ToolStepEntry = {
  id: string;
  step: ToolStep | null;
  state: ToolState;
};

export type ToolGroupItem = {
  kind: 'tool-group';
  id: string;
  createdAt: number;
  messages: readonly DisplayMessage[];
  persistedMessageIds: string[];
  persistedMessageUnits: PersistedMessageUnit[];
  /** The details of the members can be fetched when the group is opened. */
  canLazyLoad: boolean;
  summary: ToolGroupSummary;
  steps: ToolStepEntry[];
};

export type ToolImageStrip = {
  kind: 'tool-image-strip';
  id: string;
  createdAt: number;
  messages: readonly AgentTextMessage[];
};

/** The words that assign a tool's name to a family. The first match counts. */
const FAMILIES: readonly [keyof ToolGroupSummary, RegExp][] = [
  ['memory', /memory/],
  ['searches', /search|grep|glob/],
  ['fileOps', /read|fetch|view|list/],
  ['edits', /patch|edit|write/],
  ['shell', /bash|shell|exec|command/],
  ['browser', /browser/],
];

/** @param takenIds the rows made so far: members of several rows can come from one record */
export function createToolGroup(
  messages: readonly DisplayMessage[],
  takenIds: ReadonlySet<string>,
): ToolGroupItem {
  const persistedMessageUnits = persistedUnitsOf(messages);
  const persistedMessageIds = [...new Set(persistedMessageUnits.flatMap((unit) => unit.dependencyIds))];
  const recordId = messages.find((message) => message.realID)?.realID;
  return {
    kind: 'tool-group',
    ...rowStart('tool-group-', messages, recordId, takenIds),
    messages,
    persistedMessageIds,
    persistedMessageUnits,
    canLazyLoad: persistedMessageIds.length > 0 && !messages.some(isRunningTool),
    summary: summarizeToolMessages(messages),
    steps: summarizeToolSteps(messages),
  };
}

export function createToolImageStrip(
  messages: readonly AgentTextMessage[],
  takenIds: ReadonlySet<string>,
): ToolImageStrip {
  return {
    kind: 'tool-image-strip',
    ...rowStart('tool-images-', messages, messages[0]?.realID, takenIds),
    messages,
  };
}

export function isToolImageStrip(item: { kind: string }): item is ToolImageStrip {
  return item.kind === 'tool-image-strip';
}

/** Splits a run that is longer than the limit. 0 means no limit. */
export function splitFoldRun<T>(run: readonly T[], limit: number): (readonly T[])[] {
  if (limit <= 0 || run.length <= limit) return [run];
  const pieces: (readonly T[])[] = [];
  for (let start = 0; start < run.length; start += limit) pieces.push(run.slice(start, start + limit));
  return pieces;
}

export function summarizeToolMessages(messages: readonly DisplayMessage[]): ToolGroupSummary {
  const summary: ToolGroupSummary = {
    thinking: 0,
    fileOps: 0,
    searches: 0,
    edits: 0,
    shell: 0,
    browser: 0,
    memory: 0,
    other: 0,
    total: messages.length,
  };
  for (const message of messages) {
    if (isThinkingMessage(message)) {
      summary.thinking += 1;
    } else if (isCollapsibleToolMessage(message)) {
      const name = toolNameOf(message);
      const [family] = FAMILIES.find(([, words]) => words.test(name)) ?? ['other' as const];
      summary[family] += 1;
    }
  }
  return summary;
}

/** Lists the steps in order. A run of equal steps shows once, as its latest call. */
export function summarizeToolSteps(messages: readonly DisplayMessage[]): ToolStepEntry[] {
  const trail: ToolStepEntry[] = [];
  for (const message of messages) {
    if (!isCollapsibleToolMessage(message)) continue;
    const { id, tool } = message;
    const step = tool.step ?? describeToolStep(tool);
    const last = trail.at(-1);
    if (last && sameToolStep(last.step, step)) trail.pop();
    trail.push({ id, step, state: tool.state });
  }
  return trail;
}

/**
 * Whether expanding the group must reload the transcript: it can't fetch its details, and it has lost its rows or
 * contains a call that an idle session will never finish.
 */
export function toolGroupExpandCatchUp(group: ToolGroupItem, thinking: boolean): boolean {
  if (group.canLazyLoad) return false;
  return group.messages.length === 0 || (!thinking && group.messages.some(isRunningTool));
}

export function isRunningTool(message: DisplayMessage): boolean {
  return message.kind === 'tool-call' && message.tool.state === 'running';
}

/**
 * The row's id comes from a record, so that it survives a reload. A second row of the same record gets the id of its
 * first member.
 */
function rowStart(
  prefix: string,
  messages: readonly DisplayMessage[],
  recordId: string | undefined,
  takenIds: ReadonlySet<string>,
): { id: string; createdAt: number } {
  const [first] = messages;
  if (!first) throw new Error('A folded row needs a message');
  const id = prefix + (recordId || first.id);
  return { id: takenIds.has(id) ? prefix + first.id : id, createdAt: first.createdAt };
}

/** Members made from one record share a unit, which needs the records of all their results and side chains. */
export function persistedUnitsOf(messages: readonly DisplayMessage[]): PersistedMessageUnit[] {
  const units = new Map<string, PersistedMessageUnit>();
  for (const message of messages) {
    const resultId = message.kind === 'tool-call' ? message.resultRealID : undefined;
    const primaryId = message.realID || resultId;
    if (!primaryId) continue;
    const unit = units.get(primaryId) ?? { primaryId, dependencyIds: [primaryId] };
    const sidechainIds = (message.kind === 'tool-call' && message.sidechainRecordIds) || [];
    for (const id of [resultId, ...sidechainIds]) {
      if (id && !unit.dependencyIds.includes(id)) unit.dependencyIds.push(id);
    }
    units.set(primaryId, unit);
  }
  return [...units.values()];
}
