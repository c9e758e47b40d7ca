/** Builds the rows of a record, and the display messages of rows. */
import type {
  AgentImageItem,
  AgentTextItem,
  AgentThinkingItem,
  NormalizedMessage,
  UserImageSource,
} from '../records/normalizedMessage';
import type {
  AgentEventMessage,
  AgentTextMessage,
  DisplayImage,
  DisplayMessage,
  ReducerMessage,
  ReducerState,
  ToolCallMessage,
  UserTextMessage,
} from './reducerTypes';
import type { AgentRecord } from './sidechainTracer';

export type UserRecord = Extract<NormalizedMessage, { role: 'user' }>;

/** In characters of Base64. */
const INLINE_IMAGE_MAX_LENGTH = 524_288;

/** A record of the main chain, or one placed in a side chain. */
type Placed<Message extends NormalizedMessage> = Message & { sidechainId?: string };

/** An empty row of the agent. */
export function agentRow(record: Placed<NormalizedMessage>, suffix: string | number): ReducerMessage {
  return {
    id: `${record.id}#${suffix}`,
    realID: record.id,
    seq: record.seq,
    role: 'agent',
    createdAt: record.createdAt,
    text: null,
    tool: null,
    event: null,
    meta: record.meta,
    sidechainId: record.sidechainId,
  };
}

/** The id of the record that a row was made from, by the row's id. */
export function recordIdOfRow(rowId: string): string {
  return rowId.replace(/#[^#]*$/, '');
}

export function agentTextRow(
  record: Placed<AgentRecord>,
  index: number,
  item: AgentTextItem | AgentThinkingItem,
): ReducerMessage {
  const row = agentRow(record, index);
  if (item.type === 'thinking') {
    row.text = item.thinking;
    row.isThinking = true;
  } else {
    row.text = item.text;
    if (item.interim) row.isInterim = true;
    if (item.error) row.error = item.error;
  }
  return row;
}

export function userRow(record: UserRecord): ReducerMessage {
  return { ...agentRow(record, 'user'), role: 'user', ...userRowContent(record.content) };
}

/** The row keeps what its first record contained and the new one lacks. */
export function rewriteUserRow(row: ReducerMessage, record: UserRecord): void {
  const { text, images } = userRowContent(record.content);
  const { displayText, attachments } = row.meta ?? {};
  let meta = record.meta;
  const wasSentAsWords = row.meta?.deliveryState !== undefined && !attachments?.length && !row.images;
  if (wasSentAsWords && text === row.text && meta?.attachments && !meta.deliveryState) {
    // These chips were read back from a path that the user typed.
    const { attachments: _chips, displayText: _rest, ...others } = meta;
    meta = others;
  }
  // What a message showed when it was sent says more than what can be read back from its text.
  if (displayText !== undefined && text === row.text) {
    meta = { ...meta, displayText };
  }
  if (!meta?.attachments?.length && attachments?.length) meta = { ...meta, attachments };
  const storedImages = row.images?.filter((image) => image.data === undefined);
  // The transcript's own place and time: by this device's clock, the message might be sorted below its answer.
  if (!meta?.deliveryState) {
    row.seq = record.seq ?? row.seq;
    row.createdAt = record.createdAt;
  }
  row.text = text;
  row.meta = meta;
  row.images = images ?? (storedImages?.length ? storedImages : undefined);
}

export function userRowContent(content: UserRecord['content']): { text: string; images?: DisplayImage[] } {
  if (!Array.isArray(content)) return { text: content.text };
  let text = '';
  const images: DisplayImage[] = [];
  for (const block of content) {
    if (block.type === 'text') text += block.text;
    else images.push(userImage(block.source));
  }
  return images.length > 0 ? { text, images } : { text };
}

function userImage(source: UserImageSource): DisplayImage {
  const { media_type } = source;
  switch (source.type) {
    case 'file_ref':
      return { media_type, file_id: source.file_id };
    case 'object_ref':
      return { media_type, object_id: source.object_id, message_id: source.message_id };
    case 'base64':
      return { media_type, data: source.data };
  }
}

/** Null for an image that is too large to be kept with its row, or whose bytes were left out of its record. */
export function agentImage(item: AgentImageItem, recordId: string): DisplayImage | null {
  const image = imageSource(item, recordId);
  if (image && item.display_only === true) image.display_only = true;
  return image;
}

function imageSource(item: AgentImageItem, recordId: string): DisplayImage | null {
  const { object_id, source, image_url: url, image_path, file_path } = item;
  if (object_id !== undefined) {
    return { media_type: item.mime_type ?? 'image/png', object_id, message_id: recordId };
  }
  if (source !== undefined) {
    const { media_type, data } = source;
    return data && data.length <= INLINE_IMAGE_MAX_LENGTH ? { media_type, data } : null;
  }
  if (url !== undefined) return { media_type: 'image/png', url };
  const path = image_path ?? file_path;
  return path === undefined ? {} : { media_type: 'image/png', file_path: path };
}

/** Null for a row that shows nothing. */
export function convertReducerMessageToMessage(
  state: ReducerState,
  row: ReducerMessage,
): DisplayMessage | null {
  const message =
    row.role === 'user' ? userText(row) : (agentText(row) ?? toolCall(state, row) ?? agentEvent(row));
  if (message && row.realID) message.realID = row.realID;
  if (message && row.seq !== undefined) message.seq = row.seq;
  if (message && row.meta) message.meta = row.meta;
  return message;
}

function userText({ id, createdAt, text, meta, images }: ReducerMessage): UserTextMessage | null {
  if (text === null) return null;
  const message: UserTextMessage = { id, createdAt, kind: 'user-text', text };
  if (meta?.displayText !== undefined) message.displayText = meta.displayText;
  if (meta?.attachments?.length) message.attachments = meta.attachments;
  if (images) message.images = images;
  return message;
}

function agentText(row: ReducerMessage): AgentTextMessage | null {
  const { id, createdAt, text } = row;
  if (text === null) return null;
  const message: AgentTextMessage = { id, createdAt, kind: 'agent-text', text };
  if (row.isThinking) message.isThinking = true;
  if (row.isInterim) message.isInterim = true;
  if (row.error) message.error = row.error;
  if (row.images) message.images = row.images;
  return message;
}

function toolCall(state: ReducerState, row: ReducerMessage): ToolCallMessage | null {
  const { id, createdAt, tool, resultRealID } = row;
  if (!tool) return null;
  // A copy, since the row's own tool changes in place.
  const snapshot = tool.permission ? { ...tool, permission: { ...tool.permission } } : { ...tool };
  const children = row.taskCallId === undefined ? [] : childMessages(state, row.taskCallId);
  const message: ToolCallMessage = { id, createdAt, kind: 'tool-call', tool: snapshot, children };
  if (resultRealID !== undefined) message.resultRealID = resultRealID;
  return message;
}

function childMessages(state: ReducerState, sidechainId: string): DisplayMessage[] {
  const children: DisplayMessage[] = [];
  for (const row of state.sidechains.get(sidechainId) ?? []) {
    const child = convertReducerMessageToMessage(state, row);
    if (child) children.push(child);
  }
  return children;
}

function agentEvent({ id, createdAt, event }: ReducerMessage): AgentEventMessage | null {
  return event && { id, createdAt, kind: 'agent-event', event };
}
