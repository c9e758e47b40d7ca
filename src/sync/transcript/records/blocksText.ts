/** An older form of an agent's stored message: "BLOCKS:" and the JSON of a list of blocks. */
import { parseJson } from '@/utils/json';
import { anything, REFUSED, type ReadBy, recordByType, text } from './fieldReaders';
import type { NormalizedAgentContent } from './normalizedMessage';
import { describedBy } from './normalizeOutput';
import { readPermissions } from './rawOutput';

const PREFIX = 'BLOCKS:';

/**
 * Closed records drop unlisted keys, so `contentOf` can spread a text or thinking block without
 * carrying strangers along. Fields read by `anything` may also be missing, and a block of another
 * type is refused.
 */
const readBlock = recordByType({
  closed: {
    text: { text },
    thinking: { thinking: text },
    tool_use: { id: text, name: text, input: anything },
    tool_result: { tool_use_id: text, content: anything, is_error: anything, permissions: anything },
  },
});

/** Empty for every other text. */
export function parseBlocksText(rowId: string, rowText: string): NormalizedAgentContent[] {
  if (!rowText.startsWith(PREFIX)) return [];
  // The index counts refused blocks too, so an id depends on the place in the stored list: if the
  // first of two blocks is refused, the second still ends in ":block:1".
  return parseList(rowText.slice(PREFIX.length)).flatMap((value, index) => {
    const block = readBlock(value);
    return block === REFUSED ? [] : contentOf(block, `${rowId}:block:${index}`);
  });
}

function parseList(json: string): unknown[] {
  // A plain text may begin with the same prefix.
  const value = parseJson(json);
  // Valid JSON that is no list, such as an object or a number, yields no content either.
  return Array.isArray(value) ? value : [];
}

function contentOf(block: ReadBy<typeof readBlock>, uuid: string): NormalizedAgentContent {
  // Stored blocks name no parent, so each one stands at the top level.
  const place = { uuid, parentUUID: null };
  switch (block.type) {
    case 'text':
    case 'thinking':
      return { ...block, ...place };
    case 'tool_use': {
      const { id, name, input } = block;
      return { type: 'tool-call', id, name, input, description: describedBy(input), ...place };
    }
    case 'tool_result': {
      // Permissions that can't be read are left out, but the result itself is kept.
      const permissions = readPermissions(block.permissions);
      // A missing or null `content` becomes an empty text, and a missing `is_error` counts as no
      // error.
      return {
        type: 'tool-result',
        tool_use_id: block.tool_use_id,
        content: block.content ?? '',
        is_error: Boolean(block.is_error),
        permissions: permissions === REFUSED ? undefined : permissions,
        ...place,
      };
    }
  }
}
