/** The envelope in which machines keep every transcript record: who wrote it, what, and how it was sent. */
import { isJsonObject } from '@/utils/json';
import {
  anything,
  checkedBy,
  closedRecord,
  number,
  oneOf,
  oneOrList,
  optional,
  REFUSED,
  type ReadBy,
  type Reader,
  recordByType,
  text,
} from './fieldReaders';
import { readMessageMeta } from './messageMeta';
import { readAcpItem, turnBounds } from './rawAcp';
import { readOutputItem } from './rawOutput';

const readTextBlock = closedRecord({ type: oneOf('text'), text });

/**
 * Chooses twice, by the block's type and then by the source's. Both levels are closed, so a `size`
 * on a source is dropped.
 */
const readUserBlock = recordByType({
  closed: {
    text: { text },
    image: {
      source: recordByType({
        closed: { base64: { media_type: text, data: text }, file_ref: { file_id: text, media_type: text } },
      }),
    },
  },
});

const readEvent = recordByType({
  closed: {
    switch: { mode: oneOf('local', 'remote') },
    message: { message: text },
    'limit-reached': { endsAt: number },
    ready: {},
  },
});

/**
 * Without an `__unknown__` type here, an item that can't be read refuses the `codex` content,
 * which is then wrapped whole, unlike in `acp`, where just the item is.
 */
const readCodexItem = recordByType({
  open: turnBounds,
  closed: {
    reasoning: { message: text },
    message: { message: text },
    'tool-call': { callId: text, input: anything, name: text, id: text },
    'tool-call-result': { callId: text, output: anything, id: text },
  },
});

export type RawCodexItem = ReadBy<typeof readCodexItem>;

/**
 * `__unknown__` is listed so that content wrapped earlier reads back unchanged.
 */
const readKnownContent = recordByType({
  closed: {
    output: { data: readOutputItem },
    event: { id: text, data: readEvent },
    codex: { data: readCodexItem },
    acp: { provider: oneOf('gemini', 'codex', 'claude', 'opencode', 'norvo'), data: readAcpItem },
    __unknown__: { raw: anything },
  },
});

type RawAgentContent = ReadBy<typeof readKnownContent>;

/** Agents change faster than this app: content that can't be read leaves its record valid. */
const readAgentContent: Reader<RawAgentContent> = (value) => {
  // `{ type: 'dream', data: {} }` becomes the `raw` of an `__unknown__`, and so does null.
  const content = readKnownContent(value);
  return content === REFUSED ? { type: '__unknown__', raw: value } : content;
};

/**
 * Meta may be absent, but meta that can't be read refuses the record, even an agent's: an effort
 * of `huge` does.
 */
const meta = optional(readMessageMeta);
/**
 * A text block may stand alone; an image has to be in a list.
 */
const readUserRecord = closedRecord({
  role: oneOf('user'),
  content: oneOrList(readTextBlock, readUserBlock),
  meta,
});
const readAgentRecord = closedRecord({ role: oneOf('agent'), content: readAgentContent, meta });

export type RawRecord = ReadBy<typeof readUserRecord> | ReadBy<typeof readAgentRecord>;

/**
 * Whatever isn't a user's record goes to the agent's reader, which checks the role itself and so
 * refuses null, lists and other roles.
 */
export const RawRecordSchema = checkedBy<RawRecord>((value) =>
  isJsonObject(value) && value.role === 'user' ? readUserRecord(value) : readAgentRecord(value),
);
