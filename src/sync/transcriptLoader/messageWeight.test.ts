/*
 * Checks the estimate for plain text, for a tool call with nested calls, and for a result that
 * JSON can't hold.
 */
import { expect, test } from 'vitest';
import { toolCall, userText } from '../transcript/items/displayMessages.fixture';
import { estimateMessageTextBytes } from './messageWeight';

test('a message weighs two bytes for each of its characters', () => {
  const cyclic: Record<string, unknown> = {};
  cyclic.self = cyclic;
  const call = toolCall('a', { input: { a: 1 } });
  expect(estimateMessageTextBytes({ ...userText('u'), text: 'x'.repeat(10) })).toBe(20);
  // The input becomes `{"a":1}`, which has 7 characters.
  expect(estimateMessageTextBytes(call)).toBe(14);
  expect(estimateMessageTextBytes({ ...call, children: [call, toolCall('b', { result: cyclic })] })).toBe(
    14 + 14 + 4 + 256,
  );
});
