/*
 * Finds the plan that an agent last stored, by going back from the newest message until one yields
 * a list of steps. The result is remembered for each list of messages and the parsed steps for
 * each message, so a longer transcript is searched again without parsing its old calls anew. This
 * needs messages to be replaced and not changed in place.
 */
import { isJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import { isRailStateToolMessage } from '../transcript/items/toolClasses';
import type { DisplayMessage, PlanItem, ToolCallMessage } from '../transcript/reducer/reducerTypes';

/** The newest plan that a resident tool call wrote. An empty one hides those before it. */
export const findStoredPlan = rememberEach((messages: readonly DisplayMessage[]): PlanItem[] | null => {
  for (let index = messages.length - 1; index >= 0; index -= 1) {
    const message = messages[index];
    const plan = message?.kind === 'tool-call' ? planOf(message) : null;
    // An empty array is truthy, so an emptied plan ends the search here, while null lets it go on.
    if (plan) return plan;
  }
  return null;
});

/** Remembered for each message, so that the items stay the same ones while the transcript grows. */
const planOf = rememberEach((message: ToolCallMessage): PlanItem[] | null => {
  const { tool, id } = message;
  if (tool.state !== 'completed' || !isRailStateToolMessage(message) || !isJsonObject(tool.input))
    return null;
  const list = tool.input.todos ?? tool.input.newTodos ?? tool.input.items ?? tool.input.plan;
  if (!Array.isArray(list)) return null;
  const items = list.flatMap((item, index) => planItem(item, `stored-plan-${id}-${index}`));
  // `[]` is a plan that was emptied and is returned. `[{ content: ' ' }]` yields no items from a
  // list of one, so it gives null and the earlier plan stands.
  return items.length > 0 || list.length === 0 ? items : null;
});

function planItem(item: unknown, fallbackId: string): PlanItem[] {
  if (!isJsonObject(item)) return [];
  const content = [item.content, item.step, item.text, item.title, item.task].find(isText) ?? '';
  if (!content.trim()) return [];
  const { priority } = item;
  return [
    {
      id: isText(item.id) ? item.id : fallbackId,
      content,
      status: planItemStatus(item.status),
      ...((priority === 'high' || priority === 'medium' || priority === 'low') && { priority }),
    },
  ];
}

function planItemStatus(status: unknown): PlanItem['status'] {
  // ` Done ` becomes `done` and so `completed`. An unknown or missing status ends up as pending.
  switch (isText(status) ? status.trim().toLowerCase() : '') {
    case 'completed':
    case 'complete':
    case 'done':
      return 'completed';
    case 'in_progress':
    case 'in-progress':
    case 'inprogress':
    case 'running':
      return 'in_progress';
    default:
      return 'pending';
  }
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}
