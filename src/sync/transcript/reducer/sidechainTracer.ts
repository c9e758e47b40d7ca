/** Places the records of sub-agents under the task calls that started them. */
import { isJsonObject } from '@/utils/json';
import type { AgentToolCallItem, NormalizedMessage } from '../records/normalizedMessage';

export type AgentRecord = Extract<NormalizedMessage, { role: 'agent' }>;
export type SideRecord = AgentRecord & { sidechainId: string };
export type TracedRecord = (NormalizedMessage & { sidechainId?: undefined }) | SideRecord;

/** A side chain is identified by the id of its task call: one record may start several sub-agents. */
export type TracerState = {
  /** The record that contains each task call. */
  toolIdToTaskId: Map<string, string>;
  /** The record that contains each call of another tool. */
  otherCalls: Map<string, string>;
  /** The id of the latest task call with this prompt. */
  promptToTaskId: Map<string, string>;
  /** The side chain of each stream element placed so far. */
  uuidToSidechainId: Map<string, string>;
  /** Records that wait for their parent element, by its id. */
  orphanMessages: Map<string, AgentRecord[]>;
  /** Records that open a side chain and wait for the task call with their prompt, by that prompt. */
  orphanOpenings: Map<string, AgentRecord[]>;
  /** Records already passed on. */
  processedIds: Set<string>;
};

const TASK_TOOLS = new Set(['task', 'agent', 'dispatch_task', 'dispatch-task', 'dispatchtask']);

export function createTracer(): TracerState {
  return {
    toolIdToTaskId: new Map(),
    otherCalls: new Map(),
    promptToTaskId: new Map(),
    uuidToSidechainId: new Map(),
    orphanMessages: new Map(),
    orphanOpenings: new Map(),
    processedIds: new Set(),
  };
}

/** Returns every record once, in order. One whose place isn't known yet follows right after its parent. */
export function traceMessages(state: TracerState, records: readonly NormalizedMessage[]): TracedRecord[] {
  const passed: TracedRecord[] = [];
  for (const record of records) {
    if (state.processedIds.has(record.id)) continue;
    if (record.role === 'agent') {
      registerCalls(state, record);
      if (record.isSidechain && placeOrHold(state, record, passed)) continue;
    }
    state.processedIds.add(record.id);
    passed.push(record);
  }
  placeOpenings(state, passed);
  return passed;
}

export function isTaskTool(name: string): boolean {
  return TASK_TOOLS.has(name.trim().toLowerCase());
}

function registerCalls(state: TracerState, record: AgentRecord): void {
  for (const item of record.content) {
    if (item.type !== 'tool-call') continue;
    if (!isTaskTool(item.name)) {
      state.otherCalls.set(item.id, record.id);
      continue;
    }
    state.toolIdToTaskId.set(item.id, record.id);
    const prompt = taskPrompt(item);
    if (prompt !== null) state.promptToTaskId.set(prompt, item.id);
  }
}

function taskPrompt({ input }: AgentToolCallItem): string | null {
  if (!isJsonObject(input)) return null;
  const prompt = input.prompt ?? input.task ?? input.description ?? input.summary;
  return typeof prompt === 'string' && prompt.trim() !== '' ? prompt : null;
}

/** Returns false if nothing shows where the record belongs. */
function placeOrHold(state: TracerState, record: AgentRecord, passed: TracedRecord[]): boolean {
  const parentId = parentElementId(record);
  const sidechainId =
    openedSidechain(state, record) ??
    (parentId === '' ? unreadTaskCall(state, record) : state.uuidToSidechainId.get(parentId));
  if (sidechainId !== undefined) {
    place(state, record, sidechainId, passed);
    return true;
  }
  if (parentId !== '') {
    hold(state.orphanMessages, parentId, record);
    return true;
  }
  const [first] = record.content;
  if (first?.type !== 'sidechain' || first.prompt === '' || first.parentToolUseId) return false;
  hold(state.orphanOpenings, first.prompt, record);
  return true;
}

function hold(waiting: Map<string, AgentRecord[]>, key: string, record: AgentRecord): void {
  const records = waiting.get(key);
  if (records) records.push(record);
  else waiting.set(key, [record]);
}

/** A page can begin between a task call and its side chain, which only the prompt connects in older transcripts. */
function placeOpenings(state: TracerState, passed: TracedRecord[]): void {
  for (const [prompt, records] of state.orphanOpenings) {
    const sidechainId = state.promptToTaskId.get(prompt);
    if (sidechainId === undefined) continue;
    state.orphanOpenings.delete(prompt);
    for (const record of records) place(state, record, sidechainId, passed);
  }
}

function openedSidechain(state: TracerState, record: AgentRecord): string | undefined {
  for (const item of record.content) {
    if (item.type !== 'sidechain' || item.prompt === '') continue;
    const sidechainId = knownTaskCall(state, item.parentToolUseId) ?? state.promptToTaskId.get(item.prompt);
    if (sidechainId !== undefined) return sidechainId;
  }
  return knownTaskCall(state, record.content[0]?.parentToolUseId);
}

function knownTaskCall(state: TracerState, callId: string | null | undefined): string | undefined {
  return callId && state.toolIdToTaskId.has(callId) ? callId : undefined;
}

/** A page can begin inside a side chain, whose task call then comes with an older page. */
function unreadTaskCall(state: TracerState, record: AgentRecord): string | undefined {
  const callId = record.content[0]?.parentToolUseId;
  return callId && !state.otherCalls.has(callId) ? callId : undefined;
}

function parentElementId(record: AgentRecord): string {
  const first = record.content[0];
  return first && first.type !== 'sidechain' ? (first.parentUUID ?? '') : '';
}

/** Chains of waiting records can be long, since a transcript is read from its end: no recursion here. */
function place(state: TracerState, record: AgentRecord, sidechainId: string, passed: TracedRecord[]): void {
  const stack = [record];
  for (let next = stack.pop(); next; next = stack.pop()) {
    state.processedIds.add(next.id);
    passed.push({ ...next, sidechainId });
    const elementId = next.content[0]?.uuid;
    if (!elementId) continue;
    state.uuidToSidechainId.set(elementId, sidechainId);
    const released = state.orphanMessages.get(elementId) ?? [];
    state.orphanMessages.delete(elementId);
    for (const waiting of released.reverse()) stack.push(waiting);
  }
}
