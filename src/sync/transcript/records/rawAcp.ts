/** The items of the vendor-neutral agent stream, as machines keep them. */
import {
  anything,
  closedRecord,
  flag,
  listOf,
  number,
  openRecord,
  optional,
  REFUSED,
  type ReadBy,
  type Reader,
  recordByType,
  text,
} from './fieldReaders';
import { readResultContent } from './resultContent';

/** The items at which tasks and turns begin and end. `recordReaders` reads their other fields. */
export const turnBounds = {
  task_started: { id: text },
  task_complete: { id: text },
  turn_aborted: { id: text },
};

/**
 * The item's `type` picks its fields. Types under `open` keep further keys, so a `text-delta` with
 * `_seq` stays whole, while types under `closed` lose them, so moving a type between the groups
 * changes what is kept. A mistyped field, such as a `message` of 1, refuses the item.
 * `__unknown__` is listed so that an item wrapped earlier reads as itself and isn't wrapped again.
 */
const readKnownItem = recordByType({
  open: {
    reasoning: { message: text },
    message: { message: text },
    thinking: { text },
    image: {
      source: optional(closedRecord({ type: text, media_type: text, data: text })),
      object_id: optional(text),
      mime_type: optional(text),
      byte_size: optional(number),
      unavailable: optional(flag),
      image_url: optional(text),
      image_path: optional(text),
      file_path: optional(text),
      display_only: optional(flag),
    },
    error: { message: text, recoverable: flag, errorCode: optional(text), turnId: optional(text) },
    'tool-call': { callId: text, input: anything, name: text, id: text },
    'tool-call-delta': { callId: text, patch: anything },
    'tool-result': {
      callId: text,
      output: anything,
      content: optional(readResultContent),
      id: text,
      isError: optional(flag),
    },
    ...turnBounds,
    'session-artifact': { artifact: openRecord({}) },
    token_count: {},
    context_usage: {},
    usage_quota: {},
    'stream-start': {},
    'text-delta': { text },
    'thinking-delta': { text },
    'stream-end': {},
    retry: { attempt: number, max_attempts: number, delay_ms: number, message: optional(text) },
    'live-user-transcript': { text, final: optional(flag) },
    'live-phase': { phase: text },
    'live-interrupted': {},
    'live-ended': { reason: optional(text) },
    agent_message_chunk: { text },
    agent_message_done: { text },
  },
  closed: {
    'tool-call-result': { callId: text, output: anything, id: text },
    'file-edit': {
      description: text,
      filePath: text,
      diff: optional(text),
      oldContent: optional(text),
      newContent: optional(text),
      id: text,
    },
    'terminal-output': { data: text, callId: text },
    'session-state': { state: text },
    'prompt-suggestion': { suggestions: listOf(text) },
    'permission-request': {
      permissionId: text,
      toolName: text,
      description: optional(text),
      options: anything,
    },
    __unknown__: { raw: anything },
  },
});

/**
 * Derived from the reader, so a type added above appears here too. Code that handles items has to
 * expect `__unknown__` among them.
 */
export type RawAcpItem = ReadBy<typeof readKnownItem>;

/** An item that can't be read leaves its record valid. */
export const readAcpItem: Reader<RawAcpItem> = (value) => {
  // `{ type: 'message', message: 1 }` is refused here and comes back as `{ type: '__unknown__',
  // raw: { type: 'message', message: 1 } }`. As `REFUSED` is never passed on, a bad item can't
  // refuse the `acp` content around it, whose type and provider stay readable.
  const item = readKnownItem(value);
  return item === REFUSED ? { type: '__unknown__', raw: value } : item;
};
