/** Some agents report events in ordinary records: as a fixed text, or by calling a tool. */
import { isJsonObject } from '@/utils/json';
import type { AgentEvent, NormalizedMessage } from '../records/normalizedMessage';

/**
 * The pattern is anchored at both ends, so a text that merely contains the notice stays a text:
 * with `|42` at its end it matches, with `|42.` it doesn't.
 */
const LIMIT_REACHED = /^Claude AI usage limit reached\|([0-9]+)$/;
const CHANGE_TITLE_TOOL = 'mcp__pellu__change_title';

/**
 * The first item that matches decides. `sortMainRecord` then files the whole record as one event
 * row, so its other items get no rows.
 */
export function parseMessageAsEvent(record: NormalizedMessage): AgentEvent | null {
  if (record.role !== 'agent' || record.isSidechain) return null;
  for (const item of record.content) {
    if (item.type === 'text') {
      const endsAt = LIMIT_REACHED.exec(item.text)?.[1];
      if (endsAt !== undefined) return { type: 'limit-reached', endsAt: Number(endsAt) };
    } else if (item.type === 'tool-call' && item.name === CHANGE_TITLE_TOOL && isJsonObject(item.input)) {
      const { title } = item.input;
      if (typeof title === 'string') return { type: 'message', message: `Title changed to "${title}"` };
    }
  }
  return null;
}
