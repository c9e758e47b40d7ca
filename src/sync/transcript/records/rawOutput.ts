/** The items of a vendor's own agent stream, as machines keep them. */
import { isJsonObject } from '@/utils/json';
import { PermissionModeSchema } from '../../settings/permissionModes';
import {
  anything,
  bySchema,
  flag,
  listOf,
  nullish,
  number,
  oneOf,
  oneOrList,
  openRecord,
  optional,
  type ReadBy,
  type Reader,
  recordByType,
  text,
} from './fieldReaders';
import { readResultContent } from './resultContent';

/** The user's answer to the permission request of a call, which comes with the call's result. */
export const readPermissions = openRecord({
  date: number,
  result: oneOf('approved', 'denied'),
  mode: optional(bySchema(PermissionModeSchema)),
  allowedTools: optional(listOf(text)),
  decision: optional(oneOf('approved', 'approved_for_session', 'denied', 'abort')),
});

/**
 * A block that can't be read isn't wrapped on its own. A lone `{ type: 'text' }` refuses the
 * message that holds it, and `readAgentContent` then keeps the entire content as `__unknown__`.
 */
const readKnownBlock = recordByType({
  open: {
    text: { text },
    thinking: { thinking: text },
    tool_use: { id: text, name: text, input: anything },
    tool_result: {
      tool_use_id: text,
      content: readResultContent,
      is_error: optional(flag),
      permissions: optional(readPermissions),
    },
    image: {
      image_url: optional(text),
      source: optional(openRecord({ type: text, media_type: text, data: text })),
    },
  },
});

export type RawContentBlock = ReadBy<typeof readKnownBlock>;

/**
 * The renaming has to come first, since `readKnownBlock` lists no `tool-call` and would refuse it.
 */
const readContentBlock: Reader<RawContentBlock> = (value) => readKnownBlock(withVendorNames(value));

/** Some agents write their calls and results under the names of the vendor-neutral stream. */
function withVendorNames(block: unknown): unknown {
  // A value that is no object goes on unchanged, for `readKnownBlock` to refuse. A `tool-call`
  // with `callId: 'c1'` becomes a `tool_use` with `id: 'c1'`, even if it had another `id`. For a
  // result, `output` wins over `content`, and an empty string fills in when both are null or
  // absent.
  if (!isJsonObject(block)) return block;
  if (block.type === 'tool-call') return { ...block, type: 'tool_use', id: block.callId };
  if (block.type !== 'tool-call-result') return block;
  return {
    ...block,
    type: 'tool_result',
    tool_use_id: block.callId,
    content: block.output ?? block.content ?? '',
    is_error: block.is_error ?? false,
  };
}

/**
 * Spread into all five kinds of item below, so a change here reaches each of them.
 */
const stream = {
  isSidechain: nullish(flag),
  isCompactSummary: nullish(flag),
  isMeta: nullish(flag),
  uuid: nullish(text),
  parentUuid: nullish(text),
};

/**
 * A message may come without usage, but usage that lacks either of its two required counts refuses
 * the message.
 */
const readUsage = openRecord({
  input_tokens: number,
  cache_creation_input_tokens: optional(number),
  cache_read_input_tokens: optional(number),
  output_tokens: number,
  service_tier: optional(text),
});

/**
 * Each kind is open and keeps further fields. The role inside `message` has to match the item's
 * type, and a user's content may be one string or a list of blocks.
 */
export const readOutputItem = recordByType({
  open: {
    system: stream,
    result: stream,
    summary: { ...stream, summary: text },
    assistant: {
      ...stream,
      parent_tool_use_id: nullish(text),
      message: openRecord({
        role: oneOf('assistant'),
        model: text,
        content: listOf(readContentBlock),
        usage: optional(readUsage),
      }),
    },
    user: {
      ...stream,
      parent_tool_use_id: nullish(text),
      message: openRecord({ role: oneOf('user'), content: oneOrList(text, readContentBlock) }),
      toolUseResult: anything,
    },
  },
});

export type RawOutputItem = ReadBy<typeof readOutputItem>;
