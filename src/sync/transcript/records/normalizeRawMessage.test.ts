/*
 * Runs raw records through `normalizeRawMessage`, and so through the schema check as well as the
 * conversion, and compares the messages that come out. Small builders wrap an item in the envelope
 * of its source, and their `more` argument overrides single keys for one case. The groups cover
 * user messages and events, then a vendor's own stream with its side chains and tool results, and
 * last the codex items. `toEqual` ignores keys that are undefined but not those that are null,
 * which decides what the expected objects must list.
 */
import { expect, test } from 'vitest';
import { normalizeRawMessage } from './normalizeRawMessage';

const meta = { sentFrom: 'cli' };
/**
 * `content` is unknown on purpose of the check: malformed input can be passed without a cast.
 */
const normalize = (content: unknown) => normalizeRawMessage('m', 5, { role: 'agent', content, meta });
const message = { id: 'm', createdAt: 5, isSidechain: false };
const agentMessage = (item: object, more: object = {}) => ({
  ...message,
  role: 'agent',
  meta,
  content: [item],
  ...more,
});

/**
 * `more` is spread last, so a `message` in it replaces the whole default one rather than being
 * merged into it.
 */
const vendor = (type: 'assistant' | 'user', content: unknown, more: object = {}) =>
  normalize({
    type: 'output',
    data: { type, uuid: 'u', message: { role: type, model: 'm', content }, ...more },
  });
const place = { uuid: 'u', parentUUID: null, parentToolUseId: null };
const text = { type: 'text', text: 'Hi' };
const result = (content: unknown) => ({ type: 'tool_result', tool_use_id: 'c', content });

test('a message of the user passes as it is', () => {
  const sent = { role: 'user', content: text, meta: { deliveryState: 'sending' } };
  expect(normalizeRawMessage('m', 5, sent)).toEqual({ ...message, ...sent });
  // A delivery state that the schema doesn't accept makes the whole record fail its check, which
  // gives null and not an exception.
  expect(normalizeRawMessage('m', 5, { ...sent, meta: { deliveryState: 'lost' } })).toBeNull();
});

// `normalize` passes a meta with each record, so this would fail if the event branch handed it on.
test('an event carries no meta', () => {
  const event = { type: 'limit-reached', endsAt: 9 };
  expect(normalize({ type: 'event', id: 'e', data: event })).toEqual({
    ...message,
    role: 'event',
    content: event,
  });
});

// The last block has the other name of a call. `normalizeOutputItem` has no case for that name, so
// the check must already have turned it into a `tool_use`, with `id` taken from `callId` and
// `callId` kept, as the expected item shows.
test('an answer of a vendor gives an item for each block but images', () => {
  const usage = { input_tokens: 1, output_tokens: 2 };
  const input = { description: 'List files' };
  const blocks = [
    { type: 'thinking', thinking: 'Hm', signature: 's' },
    { type: 'image' },
    { type: 'tool_use', id: 'c', name: 'Bash', input },
    { type: 'tool-call', callId: 'd', name: 'Read', input: null },
  ];
  // The usage sits inside the message, which is why the whole message is replaced here.
  const data = { role: 'assistant', model: 'm', content: blocks, usage };
  expect(vendor('assistant', blocks, { parentUuid: 'p', message: data })).toEqual({
    ...message,
    role: 'agent',
    meta,
    usage,
    content: [
      { type: 'thinking', thinking: 'Hm', signature: 's', ...place, parentUUID: 'p' },
      {
        type: 'tool-call',
        id: 'c',
        name: 'Bash',
        input,
        description: 'List files',
        ...place,
        parentUUID: 'p',
      },
      {
        type: 'tool-call',
        id: 'd',
        callId: 'd',
        name: 'Read',
        input: null,
        description: null,
        ...place,
        parentUUID: 'p',
      },
    ],
  });
});

test.each([
  ['no element id', { uuid: '' }],
  ['only notes for the agent', { isMeta: true }],
  ['a summary of the past', { isCompactSummary: true }],
])('an answer of a vendor with %s shows nothing', (_, more) => {
  expect(vendor('assistant', [text], more)).toBeNull();
});

// The valid text beside the unknown block is lost too: the outcome is null, not a message with
// fewer items.
test('a block of an unknown kind hides its whole message', () => {
  expect(vendor('assistant', [text, { type: 'dream' }])).toBeNull();
});

// The second case shows that an explicit flag beats the parent call, the third that an empty
// parent id counts as none.
test.each([
  [{ parent_tool_use_id: 't' }, true],
  [{ parent_tool_use_id: 't', isSidechain: false }, false],
  [{ parent_tool_use_id: '' }, false],
  [{ isSidechain: true }, true],
])('%o belongs to a side chain: %s', (more, isSidechain) => {
  expect(vendor('assistant', [text], more)).toMatchObject({ isSidechain });
});

test('a text in the name of the user opens a side chain when a call stands behind it', () => {
  expect(vendor('user', 'Look', { parent_tool_use_id: 't' })).toEqual({
    ...message,
    role: 'agent',
    isSidechain: true,
    content: [{ type: 'sidechain', uuid: 'u', prompt: 'Look', parentToolUseId: 't' }],
  });
  expect(vendor('user', 'Look')).toEqual({
    ...message,
    role: 'user',
    content: { type: 'text', text: 'Look' },
  });
});

const image = { type: 'image', source: { type: 'base64', media_type: 'image/png', data: 'AAAA' } };

// The columns are the title, the block, further keys of the item and the expected content. Texts
// alone give only the first, 'Hi', while an image among them makes all blocks count.
test.each<[string, object, object, unknown]>([
  ['a text', result('a'), {}, 'a'],
  ['the first of several texts', result([text, { type: 'text', text: 'note' }]), {}, 'Hi'],
  ['an empty list', result([]), {}, ''],
  ['texts around an image', result([text, image, text]), {}, 'Hi\n[image]\nHi'],
  ['a result of its own', result('a'), { toolUseResult: { lines: 3 } }, { lines: 3 }],
  ['an empty result of its own', result('a'), { toolUseResult: '' }, 'a'],
  ['the other name of a result', { type: 'tool-call-result', callId: 'c', output: 'a' }, {}, 'a'],
])('a tool of a vendor answers with %s', (_, block, more, content) => {
  // The list must match in length, so this also proves that the text block in front of the result
  // is dropped.
  expect(vendor('user', [text, block], more)).toMatchObject({
    role: 'agent',
    content: [{ type: 'tool-result', tool_use_id: 'c', content, is_error: false, ...place }],
  });
});

// Only `mode` changes, from 'yolo' to 'default'. `toolResult` copies the permissions as they are,
// so the folding happens in the check before it.
test('the answer to a permission request comes with the result, its mode folded', () => {
  const permissions = { date: 1, result: 'approved', mode: 'yolo', decision: 'approved_for_session' };
  expect(vendor('user', [{ ...result('a'), permissions }])).toMatchObject({
    content: [{ permissions: { ...permissions, mode: 'default' } }],
  });
});

/**
 * Codex items get no `parentToolUseId`; listing it as null would make `toEqual` fail.
 */
const codexPlace = { parentUUID: null };

// Codex reasoning is expected as a text, unlike the thinking item that the other streams produce.
test.each<[object, object | null]>([
  [
    { type: 'reasoning', message: 'Hm' },
    { type: 'text', text: 'Hm', uuid: 'm', ...codexPlace },
  ],
  [
    { type: 'tool-call', callId: 'c', name: '', input: 1, id: 'i' },
    { type: 'tool-call', id: 'c', name: 'unknown', input: 1, description: null, uuid: 'i', ...codexPlace },
  ],
  [
    { type: 'tool-call-result', callId: 'c', output: 'a', id: 'i' },
    { type: 'tool-result', tool_use_id: 'c', content: 'a', is_error: false, uuid: 'i', ...codexPlace },
  ],
  [{ type: 'task_started', id: 't' }, null],
])('the codex item %o is normalised', (data, item) => {
  // A null row stays null instead of being wrapped in a message.
  expect(normalize({ type: 'codex', data })).toEqual(item && agentMessage(item));
});
