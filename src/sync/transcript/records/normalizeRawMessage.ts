/** Turns a transcript record into the one form that the reducer reads, or into null when it shows nothing. */
import { normalizeAcpItem } from './normalizeAcp';
import type { NormalizedAgentContent, NormalizedMessage } from './normalizedMessage';
import { normalizeOutputItem } from './normalizeOutput';
import { type RawCodexItem, type RawRecord, RawRecordSchema } from './rawRecord';

export function normalizeRawMessage(
  id: string,
  createdAt: number,
  record: unknown,
): NormalizedMessage | null {
  // `safeParse` reports a bad record instead of throwing, so one broken record gives null. What
  // goes on is `checked.data`, since the check may rewrite keys; the raw `record` would lack those
  // changes.
  const checked = RawRecordSchema.safeParse(record);
  return checked.success ? normalizeRecord(id, createdAt, checked.data) : null;
}

/** For a record that has passed its check. */
export function normalizeRecord(id: string, createdAt: number, record: RawRecord): NormalizedMessage | null {
  const { meta } = record;
  if (record.role === 'user') {
    return { id, createdAt, role: 'user', isSidechain: false, content: record.content, meta };
  }
  const { content } = record;
  switch (content.type) {
    case 'output': {
      const body = normalizeOutputItem(content.data, meta);
      // The body brings its own role, so a record with the role 'agent' can still come out as a
      // message of the user. Null passes through `&&` unchanged.
      return body && { id, createdAt, ...body };
    }
    case 'event':
      return { id, createdAt, role: 'event', isSidechain: false, content: content.data };
    case 'codex': {
      const item = codexContent(id, content.data);
      return item && { id, createdAt, role: 'agent', isSidechain: false, content: [item], meta };
    }
    case 'acp': {
      const body = normalizeAcpItem(id, content.data);
      // `normalizeAcpItem` knows nothing of the meta, so it is added here, whereas
      // `normalizeOutputItem` receives it and decides itself.
      return body && { id, createdAt, role: 'agent', ...body, meta };
    }
    case '__unknown__':
      return null;
  }
}

/**
 * Messages and reasoning both become plain texts placed by the message id, while calls and results
 * are placed by the item's own id. The turn bounds give null: they only have effects on the
 * session.
 */
function codexContent(messageId: string, item: RawCodexItem): NormalizedAgentContent | null {
  switch (item.type) {
    case 'message':
    case 'reasoning':
      return { type: 'text', text: item.message, uuid: messageId, parentUUID: null };
    case 'tool-call': {
      const { callId, name, input, id: uuid } = item;
      return {
        type: 'tool-call',
        id: callId,
        name: name || 'unknown',
        input,
        description: null,
        uuid,
        parentUUID: null,
      };
    }
    case 'tool-call-result': {
      const { callId, output, id: uuid } = item;
      return {
        type: 'tool-result',
        tool_use_id: callId,
        content: output,
        is_error: false,
        uuid,
        parentUUID: null,
      };
    }
    case 'task_started':
    case 'task_complete':
    case 'turn_aborted':
      return null;
  }
}
