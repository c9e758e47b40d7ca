/*
 * Pins how stored rows become messages. An agent's text is tried as a JSON record, then as a
 * `BLOCKS:` list, then kept as plain words, while a user's text gains pictures and meta from its
 * attachments. Most cases take `row`, change a field or two and compare the normalized message.
 * Agent rows go through `parsePersistedRow`, which yields the raw record too; user rows mostly go
 * straight to `normalizeLocalShellMessage`. The last test uses the page functions, whose cache and
 * counter belong to the module.
 */
import { expect, test } from 'vitest';
import { buildOutboxSendPayload } from '../../submissions/sendPayload';
import {
  chronologicalPersistedRows,
  normalizeLocalShellMessage,
  openPageParseStats,
  type PersistedRow,
  parsedChronological,
  parsePersistedRow,
} from './persistedRows';
import { MAX_INLINE_IMAGE_RECORD_CHARS } from './withoutLargePictures';

/**
 * A user's row without `seq`, so exact comparisons needn't mention one. `change` is spread last
 * and wins over the defaults.
 */
const row = (change: Partial<PersistedRow> = {}): PersistedRow => ({
  id: 'r1',
  createdAt: 5,
  role: 'user',
  text: 'hello',
  ...change,
});
const agentRow = (text: string) => row({ role: 'assistant', text });
/**
 * The provider has to be one that `readKnownContent` lists, or the content would be read as
 * `__unknown__` and its message lost.
 */
const streamItem = (data: object) =>
  JSON.stringify({ role: 'agent', content: { type: 'acp', provider: 'norvo', data } });
/**
 * The uuid is the row's id with a fixed suffix, so a row gets the same one each time it is read.
 */
const plainAnswer = (text: string) => ({
  id: 'r1',
  createdAt: 5,
  role: 'agent',
  isSidechain: false,
  content: [{ type: 'text', text, uuid: 'r1:text', parentUUID: null }],
});

test("an agent's row is parsed into its record, and the message that the record contains", () => {
  // The space and line break have to be trimmed before the check for a leading brace, or the row
  // would show as JSON.
  const answer = parsePersistedRow(agentRow(` ${streamItem({ type: 'message', message: 'done' })}\n`));
  expect(answer.rawRecord).toMatchObject({ role: 'agent' });
  expect(answer.normalized).toMatchObject({ id: 'r1', role: 'agent', content: [{ text: 'done' }] });
  // The null shows that a row with a readable record doesn't fall back to plain text, which would
  // show its JSON.
  const count = parsePersistedRow(agentRow(streamItem({ type: 'token_count' })));
  expect(count.rawRecord).toMatchObject({ content: { data: { type: 'token_count' } } });
  expect(count.normalized).toBeNull();
});

// Each text fails at a different step: `done` has no brace, `{ not JSON` throws in `JSON.parse`,
// the schema refuses the system role, and the `BLOCKS:` texts yield no block.
test.each([
  ['plain words', 'done'],
  ['a brace', '{ not JSON'],
  ['a record of an unknown role', '{"role":"system"}'],
  ['no list of blocks', 'BLOCKS:{"type":"text","text":"a"}'],
  ['broken blocks', 'BLOCKS:[{"type":'],
  ['unusable blocks', 'BLOCKS:[{"type":"text"},{"type":"video"}]'],
])('the text of a row is shown as it is when it holds %s', (_case, text) => {
  expect(parsePersistedRow(agentRow(text))).toMatchObject({ rawRecord: null, normalized: plainAnswer(text) });
});

/**
 * The data alone has as many characters as the limit, so the record around it is longer still.
 */
const data = 'A'.repeat(MAX_INLINE_IMAGE_RECORD_CHARS);
const picture = { type: 'image', source: { type: 'base64', media_type: 'image/png', data } };
const toolResult = {
  type: 'tool_result',
  tool_use_id: 'c1',
  content: [{ type: 'text', text: 'Taken' }, picture],
};
/**
 * `more` adds fields beside `message`, the level at which `toolUseResult` is read.
 */
const outputItem = (more = {}) => {
  const item = { type: 'user', uuid: 'u', message: { role: 'user', content: [toolResult] }, ...more };
  return JSON.stringify({ role: 'agent', content: { type: 'output', data: item } });
};

// The last case is refused as a record and shown as text, so the bytes have to go before the
// fallback, not just before parsing.
test.each([
  ['a tool result', outputItem(), { type: 'tool-result', tool_use_id: 'c1', content: 'Taken\n[image]' }],
  [
    'a result that repeats it',
    outputItem({ toolUseResult: { file: { base64: data } } }),
    { type: 'tool-result' },
  ],
  ['a list of blocks', `BLOCKS:${JSON.stringify([toolResult])}`, { type: 'tool-result' }],
  ['a record of an unknown role', JSON.stringify({ role: 'system', picture }), { type: 'text' }],
])('the bytes of a very large picture are left out of %s', (_case, text, item) => {
  const { normalized } = parsePersistedRow(agentRow(text));
  // Measures the whole message, so bytes left anywhere in it would break the bound.
  expect(JSON.stringify(normalized).length).toBeLessThan(1_000);
  expect(normalized?.content).toMatchObject([item]);
});

test('a long record without a picture is read', () => {
  // Length alone must not make a record unreadable.
  const message = 'x'.repeat(MAX_INLINE_IMAGE_RECORD_CHARS);
  expect(parsePersistedRow(agentRow(streamItem({ type: 'message', message }))).rawRecord).not.toBeNull();
});

test('a list of blocks becomes one message of the agent, whoever the row belongs to', () => {
  const permissions = { date: 1, result: 'approved' };
  // The 7 is no block and is dropped, yet it still takes up index 0.
  const blocks = [
    7,
    { type: 'text', text: 'a' },
    { type: 'thinking', thinking: 'b' },
    { type: 'tool_use', id: 'c1', name: 'Bash', input: { description: 'List files' } },
    { type: 'tool_result', tool_use_id: 'c1', content: null, is_error: 'yes', permissions },
    { type: 'tool_result', tool_use_id: 'c2', content: 0, is_error: 0, permissions: 'approved' },
  ];
  // The row has the default role `user`, but blocks are looked for before the user's branch, so
  // the message is the agent's.
  const message = normalizeLocalShellMessage(row({ text: `BLOCKS:${JSON.stringify(blocks)}` }));
  expect(message).toMatchObject({ role: 'agent', isSidechain: false });
  // The index counts positions in the list as sent, so the first kept block is `r1:block:1`.
  const place = (index: number) => ({ uuid: `r1:block:${index}`, parentUUID: null });
  // Null content becomes an empty string while 0 stays 0, `'yes'` and 0 become true and false, and
  // `permissions` that are no object are left out.
  expect(message?.content).toEqual([
    { type: 'text', text: 'a', ...place(1) },
    { type: 'thinking', thinking: 'b', ...place(2) },
    {
      type: 'tool-call',
      id: 'c1',
      name: 'Bash',
      input: { description: 'List files' },
      description: 'List files',
      ...place(3),
    },
    { type: 'tool-result', tool_use_id: 'c1', content: '', is_error: true, permissions, ...place(4) },
    { type: 'tool-result', tool_use_id: 'c2', content: 0, is_error: false, ...place(5) },
  ]);
});

test("the user's pictures stand before the text, and other files get chips", () => {
  const text = '/up/plan.pdf\n\nhello';
  // The first picture becomes a reference, the second has only data and no type, so `image/png` is
  // filled in, and the third entry is no picture and gets a chip.
  const attachments = [
    { kind: 'image', object_id: 'o1', mime_type: 'image/jpeg', source: '/up/tree.jpg' },
    { kind: 'image', data: 'AAAA' },
    { kind: 'file', source: '/up/plan.pdf' },
  ];
  const object = { type: 'object_ref', object_id: 'o1', message_id: 'r1', media_type: 'image/jpeg' };
  // Strict equality also catches keys that are present but undefined.
  expect(normalizeLocalShellMessage(row({ text, attachments }))).toStrictEqual({
    id: 'r1',
    createdAt: 5,
    role: 'user',
    isSidechain: false,
    content: [
      { type: 'image', source: object },
      { type: 'image', source: { type: 'base64', media_type: 'image/png', data: 'AAAA' } },
      { type: 'text', text },
    ],
    // The chip shows the path already.
    meta: { displayText: 'hello', attachments: [{ name: 'plan.pdf', kind: 'file', path: '/up/plan.pdf' }] },
  });
});

test('the path of a picture that is shown is hidden like that of a chip', () => {
  const text = '/up/pic.png\n/up/my notes\n\nlook';
  // A picture with an `object_id` gets no chip, so its `source` has to join the chips' paths
  // before the text is compared with them.
  const attachments = [{ kind: 'image', object_id: 'o', source: '/up/pic.png' }, { source: '/up/my notes' }];
  expect(normalizeLocalShellMessage(row({ text, attachments }))?.meta?.displayText).toBe('look');
});

test('so is the path of an uploaded picture that the machine stored without it', () => {
  const text = '/up/74c1c6ba-two beds.jpg\n/up/my notes\n\nlook';
  // Nothing in the row names the picture's path, so `isUploadPath` has to recognize the line.
  const attachments = [{ kind: 'image', object_id: 'o' }, { source: '/up/my notes' }];
  // In the second round no path is known at all: `shown` is empty, and only the count of pictures,
  // 0 + 1, keeps `textWithoutShownPaths` from returning null early.
  for (const stored of [attachments, attachments.slice(0, 1)]) {
    const own = stored.length > 1 ? text : text.replace('\n/up/my notes', '');
    expect(normalizeLocalShellMessage(row({ text: own, attachments: stored }))?.meta?.displayText).toBe(
      'look',
    );
  }
});

test('a skill shows as its name, with a file beside it or without', () => {
  // Taking the text from the sender's own function makes this fail if the writing and reading of
  // skill blocks drift apart.
  const { text, displayText } = buildOutboxSendPayload(
    'poem',
    [{ id: 's', name: 'Haiku', description: '' }],
    false,
    null,
  );
  expect(displayText).toBe('@Haiku poem');
  const attachments = [{ source: '/up/my notes' }];
  // The second text has a path but no attachments and takes the legacy route; the third has both
  // and goes through `textWithoutShownPaths`. Paths have to be gone before the skill blocks are
  // split off.
  for (const stored of [
    { text },
    { text: `/up/a.pdf\n\n${text}` },
    { text: `/up/my notes\n\n${text}`, attachments },
  ]) {
    expect(normalizeLocalShellMessage(row(stored))?.meta?.displayText).toBe(displayText);
  }
});

const replyTo = { messageId: 'r0', excerpt: 'Shall I?' };
// An empty `attachments` counts as none, so chips are read from the text. One attachment is enough
// to turn that off: `/etc/hosts/a` then stays visible, and without a hidden path there is no
// `displayText`.
test.each<[string, Partial<PersistedRow>, object | undefined]>([
  ['nothing more', {}, undefined],
  ['the message that it answers', { replyTo }, { replyTo }],
  [
    'paths at its head',
    { text: '/up/a.pdf\n/up/b.png\n\nhello', attachments: [] },
    {
      displayText: 'hello',
      attachments: [
        { name: 'a.pdf', kind: 'file', path: '/up/a.pdf' },
        { name: 'b.png', kind: 'image', path: '/up/b.png' },
      ],
    },
  ],
  [
    'other paths than those of its attachments',
    { text: '/etc/hosts/a\n\nhello', attachments: [{ source: '/up/a.pdf' }] },
    { attachments: [{ name: 'a.pdf', kind: 'file', path: '/up/a.pdf' }] },
  ],
])("a user's row with %s", (_case, change, meta) => {
  const message = normalizeLocalShellMessage(row(change));
  expect(message?.meta).toStrictEqual(meta);
  // Without pictures the content is a single block, not a list, and it keeps the path lines that
  // `displayText` hides.
  expect(message?.content).toEqual({ type: 'text', text: row(change).text });
});

test("a machine's malformed fields cost no more than themselves", () => {
  const sent = {
    replyTo: { messageId: 'r0' },
    attachments: [null, { kind: 'image', data: 7 }, { source: {} }],
  };
  const received: PersistedRow = JSON.parse(JSON.stringify({ ...row(), ...sent }));
  // The reply lacks its excerpt and no attachment gives a picture or chip, so `meta` stays empty
  // and is left out.
  expect(normalizeLocalShellMessage(received)).toEqual({
    id: 'r1',
    createdAt: 5,
    role: 'user',
    isSidechain: false,
    content: { type: 'text', text: 'hello' },
  });
});

test('a page is put in order, and each of its rows is read once', () => {
  const rows = [row({ id: 'c' }), row({ id: 'b' }), row({ id: 'a' })];
  // The counter belongs to the module, so the test measures its growth, not a total.
  const before = openPageParseStats.parses;
  const parsed = parsedChronological(rows, 'newest-first');
  expect(parsed.map(({ message }) => message.id)).toEqual(['a', 'b', 'c']);
  // Row `c` is last in one order and first in the other. `toBe` holds because the cache is keyed
  // by the row object.
  expect(parsedChronological(rows, 'oldest-first')[0]).toBe(parsed[2]);
  // Two pages of three rows make six lookups but three parses.
  expect(openPageParseStats.parses - before).toBe(3);
  // Oldest-first keeps the order given; nothing is sorted by id or time.
  expect(chronologicalPersistedRows(rows, 'oldest-first').map(({ id }) => id)).toEqual(['c', 'b', 'a']);
});
