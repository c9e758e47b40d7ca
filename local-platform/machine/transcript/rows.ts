/** The formats in which a transcript is stored and sent: rows, and the agent's records in them. */

export type ReplyTo = { messageId?: string; excerpt: string };

export type RowAttachment = {
  kind: 'image' | 'file';
  name?: string;
  mime_type?: string;
  byte_size?: number;
  /** The id of an object on the machine, which clients read by message id and object id. */
  object_id?: string;
  /** The bytes of a small image in Base64. */
  data?: string;
  /** The file's path on the machine. */
  source?: string;
};

export type TranscriptRow = {
  id: string;
  seq: number;
  createdAt: number;
  role: 'user' | 'assistant';
  text: string;
  attachments?: RowAttachment[];
  replyTo?: ReplyTo;
};

export type RowDraft = Omit<TranscriptRow, 'seq' | 'createdAt'>;

/** One item of the agent's stream; its other fields depend on the type. */
export type StreamItem = { type: string } & Record<string, unknown>;

export function agentRecord(data: StreamItem): string {
  return JSON.stringify({ role: 'agent', content: { type: 'acp', provider: 'norvo', data } });
}

export function eventRecord(id: string, message: string): string {
  return JSON.stringify({
    role: 'agent',
    content: { type: 'event', id, data: { type: 'message', message } },
  });
}

function readStreamItem(row: TranscriptRow): StreamItem | null {
  if (row.role !== 'assistant' || !row.text.startsWith('{')) return null;
  const data = JSON.parse(row.text)?.content?.data;
  return data && typeof data === 'object' ? data : null;
}

/** The text that a person reads in a row. Empty for tool calls, thinking and records that show nothing. */
export function readableText(row: TranscriptRow): string {
  if (row.role === 'user') return row.text;
  const item = readStreamItem(row);
  if (item) {
    return item.type === 'message' && !item.isSidechain && typeof item.message === 'string'
      ? item.message
      : '';
  }
  return row.text.startsWith('BLOCKS:') ? '' : row.text;
}

const EDITING_TOOLS: readonly unknown[] = ['Write', 'Edit'];

/** The path of the file that a tool call writes, or null. */
export function editedFile(row: TranscriptRow): string | null {
  if (!row.text.includes('"file_path"')) return null;
  const item = readStreamItem(row);
  if (item?.type !== 'tool-call' || !EDITING_TOOLS.includes(item.name)) return null;
  const { input } = item;
  const path = input && typeof input === 'object' && 'file_path' in input ? input.file_path : null;
  return typeof path === 'string' ? path : null;
}

const ITEM_TYPE = /"data":\{"type":"([^"]+)"/;
const STEP_TYPES = new Set(['tool-call', 'tool-result', 'thinking', 'reasoning', 'user']);
const SHOWN_TYPES = new Set(['message', 'image', 'error', 'assistant']);

/**
 * How the row appears on the screen: as a bubble of its own, as a part of the folded work between two bubbles, or not
 * at all.
 */
export function rowShape(row: TranscriptRow): 'bubble' | 'step' | 'hidden' {
  if (row.role === 'user') return 'bubble';
  const type = ITEM_TYPE.exec(row.text)?.[1];
  if (type === undefined || SHOWN_TYPES.has(type)) {
    return row.text.includes('"isSidechain":true') ? 'hidden' : 'bubble';
  }
  return STEP_TYPES.has(type) ? 'step' : 'hidden';
}

const LIGHT_OUTPUT_MAX_CHARS = 4096;

/**
 * The row as a window contains it: a long tool output is cut to its beginning, and read in full when somebody opens it.
 */
export function lightRow(row: TranscriptRow): TranscriptRow {
  if (row.role === 'user' || row.text.length <= LIGHT_OUTPUT_MAX_CHARS) return row;
  const item = readStreamItem(row);
  if (item?.type !== 'tool-result' || typeof item.output !== 'string') return row;
  return {
    ...row,
    text: agentRecord({ ...item, output: `${item.output.slice(0, LIGHT_OUTPUT_MAX_CHARS)}…` }),
  };
}
