/*
 * Runs stored 'acp' records of an agent through `normalizeRawMessage` and compares the items that
 * a transcript would show. The helpers wrap a bare payload in the record around it and take out
 * its first item, so the tables only list payloads and results. Translation is replaced by a
 * function that spells out language, key and parameters, which makes the chosen text visible in
 * the expectations.
 */
import { expect, test, vi } from 'vitest';
import { normalizeRawMessage } from './normalizeRawMessage';

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses has to be hoisted as well. It
 * is an object so that a test can switch the language later.
 */
const words = vi.hoisted(() => ({ language: 'en' }));
vi.mock('@/text', () => ({
  t: (key: string, params: object) => `${words.language} ${key} ${Object.values(params)}`,
}));

const normalize = (data: object) =>
  normalizeRawMessage('m', 5, { role: 'agent', content: { type: 'acp', provider: 'norvo', data } });
const onlyItem = (data: object) => {
  const message = normalize(data);
  return message?.role === 'agent' ? message.content[0] : null;
};
/**
 * Carries both ids on purpose: the answer must refer to its call by `callId` 'c', not by its own
 * `id`.
 */
const result = (payload: object) => ({ type: 'tool-result', callId: 'c', id: 'i', ...payload });
const text = (of: string) => ({ type: 'text', text: of });

test('an element keeps its place in the stream, or is placed by its own id', () => {
  const call = { type: 'tool-call', callId: 'c', id: 'i', name: 'Read', input: {} };
  const item = { type: 'tool-call', id: 'c', name: 'Read', input: {}, description: null };
  // Without a `uuid` the element's own id 'i' takes its place, while the tool call is still known
  // by 'c'.
  expect(normalize(call)).toMatchObject({
    isSidechain: false,
    content: [{ ...item, uuid: 'i', parentUUID: null, parentToolUseId: null }],
  });
  expect(
    normalize({ ...call, uuid: 'u', parentUuid: 'p', parentToolUseId: 't', isSidechain: true }),
  ).toMatchObject({
    isSidechain: true,
    content: [{ ...item, uuid: 'u', parentUUID: 'p', parentToolUseId: 't' }],
  });
});

// An element with neither `uuid` nor `id` is placed by the message's id 'm'. A file edit has no
// `callId`, so its `id` names the tool call, and its description appears both on the item and in
// the input.
test.each<[object, object | null]>([
  [
    { type: 'message', message: 'Hi', interim: true },
    { type: 'text', text: 'Hi', interim: true, uuid: 'm' },
  ],
  [
    { type: 'reasoning', message: 'Hm' },
    { type: 'thinking', thinking: 'Hm', uuid: 'm' },
  ],
  [
    { type: 'thinking', text: 'Hm' },
    { type: 'thinking', thinking: 'Hm', uuid: 'm' },
  ],
  [
    { type: 'tool-call-delta', callId: 'c', patch: { a: 1 } },
    { type: 'tool-call-delta', id: 'c', patch: { a: 1 } },
  ],
  [
    { type: 'image', object_id: 'o' },
    { type: 'image', object_id: 'o', message_id: 'm', uuid: 'm' },
  ],
  [
    { type: 'file-edit', id: 'i', description: 'Fix', filePath: 'a.ts', diff: '+a' },
    {
      type: 'tool-call',
      id: 'i',
      name: 'file-edit',
      description: 'Fix',
      input: { filePath: 'a.ts', diff: '+a', description: 'Fix' },
    },
  ],
  [
    { type: 'terminal-output', callId: 'c', data: 'a' },
    { type: 'tool-result', tool_use_id: 'c', content: 'a' },
  ],
  [{ type: 'permission-request', permissionId: 'p', toolName: 'Bash' }, null],
  [{ type: 'token_count', input_tokens: 1 }, null],
  [{ type: 'dream' }, null],
])('%o shows as an item, or not at all', (data, item) => {
  // The second check asks for the whole message: a record that shows nothing must give null, not a
  // message with empty content.
  if (item) expect(onlyItem(data)).toMatchObject(item);
  else expect(normalize(data)).toBeNull();
});

// An `output` that is present wins even if it is null; `content` counts only when `output` is
// missing. Text parts alone are joined directly, but with an image among them each part gets its
// own line and the image data gives way to a marker.
test.each<[object, unknown]>([
  [{ output: null, content: 'a' }, null],
  [{ content: 'a' }, 'a'],
  [{ content: [text('a'), text('b')] }, 'ab'],
  [{ content: [text('a'), { type: 'image', data: 'AAAA' }, text('b')] }, 'a\n[image]\nb'],
  [{}, ''],
])('a tool answers %o', (payload, content) => {
  expect(onlyItem(result(payload))).toMatchObject({
    type: 'tool-result',
    tool_use_id: 'c',
    content,
    is_error: false,
  });
});

test('the text of an error follows the language of the interface', () => {
  const item = onlyItem({ type: 'error', message: 'No key', recoverable: true, errorCode: '' });
  // Reads `text` anew at each call. The same item answers in German after the switch, so its text
  // is worked out on access; storing it once would freeze the language.
  const shownText = () => item?.type === 'text' && item.text;
  expect(shownText()).toBe('en i18nFinal.recoverableError No key');
  words.language = 'de';
  expect(shownText()).toBe('de i18nFinal.recoverableError No key');
  // The object is shared by the whole file, and the next table expects 'en' again.
  words.language = 'en';
});

// A message that holds JSON of a known kind is translated, with `reason` choosing the key and
// `profileId` as parameter. The `error` field keeps the raw message in both cases.
test.each([
  ['Out of memory', 'Out of memory'],
  [
    JSON.stringify({ kind: 'defaultModelInvalid', profileId: 'fast', reason: 'retired' }),
    'en profiles.defaultModelInvalid.retired fast',
  ],
])('the error %s is shown as %s', (message, shownText) => {
  expect(onlyItem({ type: 'error', message, recoverable: false, turnId: 't' })).toMatchObject({
    text: shownText,
    error: { message, recoverable: false, turnId: 't' },
  });
});
