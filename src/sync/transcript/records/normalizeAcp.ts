/** What an item of the vendor-neutral agent stream shows in the conversation; null for those that only have effects. */
import { t } from '@/text';
import { defaultModelInvalidMessage, parseDefaultModelInvalidError } from '../../models/defaultModel';
import type { FurtherKeys } from './fieldReaders';
import type { AgentTextError, NormalizedAgentContent } from './normalizedMessage';
import type { RawAcpItem } from './rawAcp';
import { joinedBlocks } from './resultContent';

/**
 * Tries the kinds that carry their own place in the stream first, then the single ones; an item
 * that neither switch lists comes out as null. An item gives exactly one element, and only the
 * first group can be marked as part of a side chain.
 */
export function normalizeAcpItem(
  messageId: string,
  item: RawAcpItem,
): { content: NormalizedAgentContent[]; isSidechain: boolean } | null {
  const element = streamElement(messageId, item);
  // Not every kind in the union declares `isSidechain`, hence the `in` test; a value other than
  // `true` counts as false.
  if (element) return { content: [element], isSidechain: 'isSidechain' in item && item.isSidechain === true };
  const single = singleItem(messageId, item);
  return single && { content: [single], isSidechain: false };
}

/** Converts the kinds that may belong to a sub-agent, and have a place in the stream. */
function streamElement(messageId: string, item: RawAcpItem): NormalizedAgentContent | null {
  switch (item.type) {
    case 'message': {
      const interim = item.interim === true;
      return { type: 'text', text: item.message, interim, ...placeOf(item, messageId) };
    }
    case 'reasoning':
      return { type: 'thinking', thinking: item.message, ...placeOf(item, messageId) };
    case 'thinking':
      return { type: 'thinking', thinking: item.text, ...placeOf(item, messageId) };
    case 'tool-call': {
      const { callId, input } = item;
      // `||` also catches an empty name, which `??` would let through.
      const name = item.name || 'unknown';
      // Without a `uuid` of its own, a call or a result is placed by `item.id`, whereas texts and
      // thoughts fall back on the message id.
      return { type: 'tool-call', id: callId, name, input, description: null, ...placeOf(item, item.id) };
    }
    case 'tool-call-delta': {
      const { callId, patch } = item;
      return { type: 'tool-call-delta', id: callId, patch, ...placeOf(item, messageId) };
    }
    case 'tool-result': {
      const { callId, isError: is_error = false } = item;
      const content = resultPayload(item);
      return { type: 'tool-result', tool_use_id: callId, content, is_error, ...placeOf(item, item.id) };
    }
    default:
      return null;
  }
}

function singleItem(messageId: string, item: RawAcpItem): NormalizedAgentContent | null {
  const place = { uuid: messageId, parentUUID: null };
  switch (item.type) {
    case 'error': {
      const { message, recoverable, errorCode, turnId } = item;
      const error = { message, recoverable, code: errorCode || undefined, turnId: turnId || undefined };
      return {
        type: 'text',
        // Computed when read, so that it follows the interface's language.
        get text() {
          // Spreading the item would run this getter once and keep that one string.
          // `normalizeAcpItem` and `normalizeRecord` only pass the item on by reference, so it
          // stays live.
          return acpErrorText(error);
        },
        error,
        uuid: messageId,
        parentUUID: null,
      };
    }
    case 'image':
      // `place` comes last, so that the message id wins over a `uuid` among the item's own keys.
      return { ...item, message_id: messageId, ...place };
    case 'file-edit': {
      const { id, description, filePath, diff, oldContent, newContent } = item;
      const input = { filePath, description, diff, oldContent, newContent };
      return { type: 'tool-call', id, name: 'file-edit', input, description, uuid: id, parentUUID: null };
    }
    case 'tool-call-result':
      return {
        type: 'tool-result',
        tool_use_id: item.callId,
        content: item.output,
        is_error: false,
        uuid: item.id,
        parentUUID: null,
      };
    case 'terminal-output':
      return { type: 'tool-result', tool_use_id: item.callId, content: item.data, is_error: false, ...place };
    default:
      return null;
  }
}

/**
 * Takes each key only if it is a string, and otherwise falls back on `ownId` or null. An empty
 * string passes the test: a `uuid` of '' stays '' and is not replaced by `ownId`.
 */
function placeOf({ uuid, parentUuid, parentToolUseId }: FurtherKeys, ownId: string) {
  return {
    uuid: typeof uuid === 'string' ? uuid : ownId,
    parentUUID: typeof parentUuid === 'string' ? parentUuid : null,
    parentToolUseId: typeof parentToolUseId === 'string' ? parentToolUseId : null,
  };
}

function resultPayload({ output, content = '' }: Extract<RawAcpItem, { type: 'tool-result' }>): unknown {
  // Only an undefined output gives way to `content`; null, 0 and '' are results too and are
  // returned as they are. With neither key the result is ''.
  if (output !== undefined) return output;
  return typeof content === 'string' ? content : joinedBlocks(content);
}

function acpErrorText({ message, recoverable }: AgentTextError): string {
  const invalidModel = parseDefaultModelInvalidError({ error: message });
  // This test comes before the one for `recoverable`, so an invalid model gets its own text in
  // either case, or the bare message if there is none.
  if (invalidModel) return defaultModelInvalidMessage(invalidModel) ?? message;
  return recoverable ? t('i18nFinal.recoverableError', { message }) : message;
}
