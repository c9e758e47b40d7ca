/** Transcript records as the reducer's tests need them: an id, a time, and the record's content. */
import type {
  AgentEvent,
  AgentImageItem,
  AgentTextItem,
  AgentToolCallDeltaItem,
  AgentToolCallItem,
  AgentToolResultItem,
  NormalizedAgentContent,
  NormalizedMessage,
} from '../records/normalizedMessage';
import type { AgentRecord } from './sidechainTracer';

const place = { uuid: '', parentUUID: null };

export function text(value: string, more: Partial<AgentTextItem> = {}): AgentTextItem {
  return { type: 'text', text: value, ...place, ...more };
}

export function call(id: string, more: Partial<AgentToolCallItem> = {}): AgentToolCallItem {
  return { type: 'tool-call', id, name: 'Read', input: {}, description: null, ...place, ...more };
}

/** A call that starts a sub-agent. */
export function task(id: string, more: Partial<AgentToolCallItem> = {}): AgentToolCallItem {
  return call(id, { name: 'Task', ...more });
}

export function delta(id: string, patch: unknown): AgentToolCallDeltaItem {
  return { type: 'tool-call-delta', id, patch, ...place };
}

export function result(callId: string, more: Partial<AgentToolResultItem> = {}): AgentToolResultItem {
  return { type: 'tool-result', tool_use_id: callId, content: 'done', is_error: false, ...place, ...more };
}

export function image(more: Partial<AgentImageItem>): AgentImageItem {
  return { type: 'image', message_id: '', ...place, ...more };
}

/** Each item's element id is the record's id, unless it has one of its own. */
export function agent(id: string, at: number, ...content: NormalizedAgentContent[]): AgentRecord {
  const items = content.map((item) => (item.uuid ? item : { ...item, uuid: id }));
  return { id, createdAt: at, isSidechain: false, role: 'agent', content: items };
}

/** A record of the sub-agent that the call `parentToolUseId` started. */
export function side(
  id: string,
  at: number,
  parentToolUseId: string | null,
  ...content: NormalizedAgentContent[]
): AgentRecord {
  const items = content.map((item) => ({ ...item, parentToolUseId }));
  return { ...agent(id, at, ...items), isSidechain: true };
}

export function user(id: string, at: number, value: string): NormalizedMessage {
  return { id, createdAt: at, isSidechain: false, role: 'user', content: { type: 'text', text: value } };
}

export function event(id: string, at: number, content: AgentEvent): NormalizedMessage {
  return { id, createdAt: at, isSidechain: false, role: 'event', content };
}
