/** Derives the agent's latest plan and token usage from its records. */
import { isJsonObject } from '@/utils/json';
import { PLAN_TOOLS } from '../items/toolStep';
import type { TokenUsage } from '../records/normalizedMessage';
import type { LivePlan, PlanItem, ReducerState, ToolCall } from './reducerTypes';

const STATUS_WORDS = new Map<unknown, PlanItem['status']>([
  ['completed', 'completed'],
  ['complete', 'completed'],
  ['done', 'completed'],
  ['in_progress', 'in_progress'],
  ['in-progress', 'in_progress'],
  ['inprogress', 'in_progress'],
  ['running', 'in_progress'],
  ['pending', 'pending'],
  ['queued', 'pending'],
]);

/** `time` is that of the usage's record, since pages of the transcript come in any order. */
export function processUsageData(state: ReducerState, usage: TokenUsage, time: number): void {
  if (state.latestUsage && time <= state.latestUsage.timestamp) return;
  const inputTokens = usage.input_tokens;
  const cacheCreation = usage.cache_creation_input_tokens ?? 0;
  const cacheRead = usage.cache_read_input_tokens ?? 0;
  state.latestUsage = {
    inputTokens,
    outputTokens: usage.output_tokens,
    cacheCreation,
    cacheRead,
    contextSize: cacheCreation + cacheRead + inputTokens,
    timestamp: time,
  };
}

/**
 * Resets the usage when the agent starts again with an empty context. On an older page, this doesn't undo later usage.
 */
export function clearUsage(state: ReducerState, time: number): void {
  if (state.latestUsage && time < state.latestUsage.timestamp) return;
  state.latestUsage = undefined;
  processUsageData(state, { input_tokens: 0, output_tokens: 0 }, time);
}

export function updateLatestTodosFromTool(state: ReducerState, tool: ToolCall, time: number): void {
  if (tool.state !== 'completed' || !isPlanToolName(tool.name)) return;
  if (state.latestTodos && time <= state.latestTodos.timestamp) return;
  const planItems = normalizeTodosForState(planItemsFromInput(tool.input));
  if (planItems) state.latestTodos = mergeLivePlan(state.latestTodos, planItems, time);
}

function isPlanToolName(name: string): boolean {
  return PLAN_TOOLS.has(name.trim().toLowerCase());
}

/** Returns the value of whichever field contains the plan. */
function planItemsFromInput(input: unknown): unknown {
  if (!isJsonObject(input)) return undefined;
  const { todos, newTodos, items, plan } = input;
  return todos ?? newTodos ?? items ?? plan;
}

/** Null if the value is not a plan. An empty list is one, and clears the plan. */
export function normalizeTodosForState(list: unknown): PlanItem[] | null {
  if (!Array.isArray(list)) return null;
  const items = list.flatMap((entry: unknown, index) => planItem(entry, `todo-${index}`) ?? []);
  return items.length > 0 || list.length === 0 ? items : null;
}

/** Keeps finished steps in the plan, which agents drop from their list. */
export function mergeLivePlan(
  previous: LivePlan | null | undefined,
  items: PlanItem[],
  timestamp: number,
): LivePlan {
  const finishedBefore = previous?.todos.filter(isCompleted) ?? [];
  const unlisted = Math.max(0, (previous?.completedCount ?? finishedBefore.length) - finishedBefore.length);
  const todos = [...items, ...finishedBefore.filter((old) => !items.some((item) => isSameItem(item, old)))];
  const completedCount = unlisted + todos.filter(isCompleted).length;
  return {
    todos,
    timestamp,
    completedCount,
    totalCount: unlisted + todos.length,
    countsStale: unlisted > 0,
  };
}

/** Null for an item without a text. */
function planItem(entry: unknown, fallbackId: string): PlanItem | null {
  if (!isJsonObject(entry)) return null;
  const content = [entry.content, entry.task, entry.text, entry.title, entry.step].find(isText);
  if (!content?.trim()) return null;
  const { priority } = entry;
  return {
    id: isText(entry.id) ? entry.id : fallbackId,
    content,
    status: planStatus(entry),
    priority: priority === 'high' || priority === 'low' ? priority : 'medium',
    ...withTexts({
      thread_id: entry.thread_id ?? entry.threadId,
      waiting_on: entry.waiting_on ?? entry.waitingOn,
      note: entry.note,
    }),
  };
}

function planStatus({ status, completed, done }: Record<string, unknown>): PlanItem['status'] {
  const known = isText(status) ? STATUS_WORDS.get(status.trim().toLowerCase()) : undefined;
  return known ?? (completed === true || done === true ? 'completed' : 'pending');
}

function withTexts<Name extends string>(fields: Record<Name, unknown>): { [Field in Name]?: string } {
  const texts: { [Field in Name]?: string } = {};
  for (const name in fields) {
    const value: unknown = fields[name];
    if (isText(value)) texts[name] = value;
  }
  return texts;
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}

function isCompleted(item: PlanItem): boolean {
  return item.status === 'completed';
}

function isSameItem(a: PlanItem, b: PlanItem): boolean {
  return a.id === b.id && (a.thread_id ?? '') === (b.thread_id ?? '');
}
