/** What an item of a vendor's own agent stream shows in the conversation; null for those that show nothing. */
import { isJsonObject } from '@/utils/json';
import type { MessageMeta } from './messageMeta';
import type { NormalizedAgentContent, NormalizedMessage } from './normalizedMessage';
import type { RawContentBlock, RawOutputItem } from './rawOutput';
import { joinedBlocks, onlyTexts, type ResultContent } from './resultContent';

/**
 * The conditional type makes `Omit` run on each member of the union separately. A plain `Omit`
 * would merge the members and lose the tie between a `role` and its `content`.
 */
type MessageBody<Message = NormalizedMessage> = Message extends unknown
  ? Omit<Message, 'id' | 'createdAt'>
  : never;
type UserItem = Extract<RawOutputItem, { type: 'user' }>;
type Place = { uuid: string; parentUUID: string | null; parentToolUseId: string | null };

/**
 * Blocks of an assistant become agent content, blocks of a user are searched for tool results, and
 * a plain string is either the root of a side chain or a message of the user. The caller adds `id`
 * and `createdAt`.
 */
export function normalizeOutputItem(item: RawOutputItem, meta?: MessageMeta): MessageBody | null {
  if (item.type !== 'assistant' && item.type !== 'user') return null;
  const { uuid, parentUuid: parentUUID = null, parent_tool_use_id: parentToolUseId = null } = item;
  if (!uuid || item.isMeta || item.isCompactSummary) return null;

  const place: Place = { uuid, parentUUID, parentToolUseId };
  // An explicit `false` wins over a parent call; only a missing flag is derived from it, and an
  // empty parent id then gives false.
  const isSidechain = item.isSidechain ?? Boolean(parentToolUseId);
  if (item.type === 'assistant') {
    const { content, usage } = item.message;
    const shown = content.flatMap((block) => assistantContent(block, place));
    return { role: 'agent', isSidechain, content: shown, meta, usage };
  }
  const { content } = item.message;
  if (typeof content !== 'string') {
    const results = content.flatMap((block) => toolResult(block, item, place));
    return { role: 'agent', isSidechain, content: results, meta };
  }
  if (item.isSidechain || parentToolUseId) {
    const root: NormalizedAgentContent = { type: 'sidechain', uuid, prompt: content, parentToolUseId };
    return { role: 'agent', isSidechain: true, content: [root] };
  }
  return { role: 'user', isSidechain: false, content: { type: 'text', text: content } };
}

/** An item keeps all the keys of its block. `Object.assign` writes them many times faster than a spread does. */
function assistantContent(block: RawContentBlock, place: Place): NormalizedAgentContent[] {
  switch (block.type) {
    case 'text':
    case 'thinking':
      // The fresh target leaves the block untouched, and `place` overrides keys of the same name.
      return [Object.assign({}, block, place)];
    case 'tool_use': {
      const { type, ...call } = block;
      const description = describedBy(call.input);
      // `call` is already a copy made by the rest pattern, so writing into it doesn't change the
      // block.
      return [Object.assign(call, place, { type: 'tool-call', description } as const)];
    }
    case 'tool_result':
    case 'image':
      return [];
  }
}

function toolResult(block: RawContentBlock, item: UserItem, place: Place): NormalizedAgentContent[] {
  if (block.type !== 'tool_result') return [];
  const { type, ...result } = block;
  // `||` lets an empty `toolUseResult` fall back on the block: '' beside a block with 'a' gives
  // 'a', while `{ lines: 3 }` is taken as an object.
  const content = item.toolUseResult || resultText(block.content);
  const is_error = block.is_error === true;
  // The block's raw `content` and `is_error` are overwritten here; its other keys, such as
  // `permissions`, survive.
  return [Object.assign(result, place, { type: 'tool-result', content, is_error } as const)];
}

/** Of several texts the first is the result; beside an image every block counts. */
function resultText(content: ResultContent): string {
  if (typeof content === 'string') return content;
  // An empty list has no first text, which the fallback turns into ''.
  return onlyTexts(content) ? (content[0]?.text ?? '') : joinedBlocks(content);
}

export function describedBy(input: unknown): string | null {
  return isJsonObject(input) && typeof input.description === 'string' ? input.description : null;
}
