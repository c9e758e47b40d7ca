/*
 * Checks which transcript records are accepted, and in what shape, through
 * `RawRecordSchema.safeParse` alone. The envelope, its meta and a user's content are strict: a bad
 * field there refuses the record. An agent's content is lenient: what can't be read is kept under
 * `__unknown__`, either as the whole content or, in the `acp` stream, as the single item. The
 * small builders make the envelopes, so that each case shows just what differs.
 */
import { expect, test } from 'vitest';
import { RawRecordSchema } from './rawRecord';

const agent = (content: unknown, more: object = {}) => ({ role: 'agent', content, ...more });
const acp = (data: unknown) => agent({ type: 'acp', provider: 'norvo', data });
const output = (data: object) => agent({ type: 'output', data });
const unknown = (raw: unknown) => ({ type: '__unknown__', raw });
const text = { type: 'text', text: 'Hi' };

// A lone image fails because content outside a list is read as a text block. The two `meta` cases
// have readable content, so the refusal comes from their meta.
test.each<[string, unknown]>([
  ['null', null],
  ['a list', []],
  ['another role', { role: 'system', content: text }],
  ['a user record without text', { role: 'user', content: { type: 'text' } }],
  [
    'a user record with a lone image',
    { role: 'user', content: { type: 'image', source: { type: 'base64' } } },
  ],
  ['an unknown effort', agent(unknown(1), { meta: { reasoningEffort: 'huge' } })],
  ['a permission mode that is no text', { role: 'user', content: text, meta: { permissionMode: 1 } }],
])('%s is refused', (_, value) => {
  expect(RawRecordSchema.safeParse(value)).toEqual({ success: false });
});

test('a user record loses what it does not list and has its permission mode folded', () => {
  const source = { type: 'file_ref', file_id: 'f', media_type: 'image/png' };
  // `size`, `lang`, `mood` and `seq` sit at four levels: source, block, meta and record. Each
  // level has to drop its own.
  const sent = {
    role: 'user',
    content: [
      { type: 'image', source: { ...source, size: 1 } },
      { ...text, lang: 'en' },
    ],
    meta: { permissionMode: 'read-only', mood: 'good' },
    seq: 1,
  };
  expect(RawRecordSchema.safeParse(sent).data).toEqual({
    role: 'user',
    content: [{ type: 'image', source }, text],
    meta: { permissionMode: 'plan' },
  });
});

// Plain objects inherit `constructor`, so a lookup by type that accepted inherited properties
// would find something that is no reader.
test.each<[string, unknown]>([
  ['of an unlisted type', { type: 'dream', data: {} }],
  ['of an unlisted provider', { type: 'acp', provider: 'else', data: { type: 'message', message: 'Hi' } }],
  [
    'with a mistyped field deep inside',
    output({ type: 'assistant', message: { role: 'assistant', model: 'm', content: [{ type: 'text' }] } })
      .content,
  ],
  ["named after an object's own property", { type: 'constructor' }],
  ['that is null', null],
])('agent content %s is kept as it came', (_, content) => {
  // The content is wrapped whole, even when the fault lies in one block deep inside.
  expect(RawRecordSchema.safeParse(agent(content)).data).toEqual(agent(unknown(content)));
});

test('an item of the agent stream that cannot be read is kept in its place', () => {
  const item = { type: 'message', message: 1 };
  // Here just `data` is wrapped; the stream's type and provider survive.
  expect(RawRecordSchema.safeParse(acp(item)).data).toEqual(acp(unknown(item)));
  // Reading a wrapped item again must not wrap it twice.
  expect(RawRecordSchema.safeParse(acp(unknown(item))).data).toEqual(acp(unknown(item)));
});

test('the items at which a task begins and ends keep their other fields, in both streams', () => {
  const bound = { type: 'task_complete', id: 't', status: 'failed', task_type: 'agent' };
  // `status` and `task_type` aren't listed in `turnBounds`; they survive because both streams read
  // these items as open.
  for (const record of [acp(bound), agent({ type: 'codex', data: bound })]) {
    expect(RawRecordSchema.safeParse(record).data).toEqual(record);
  }
});

test('further keys stay on open items and go from closed ones', () => {
  const streamed = acp({ type: 'text-delta', text: 'a', _seq: 1 });
  expect(RawRecordSchema.safeParse(streamed).data).toEqual(streamed);
  const state = { type: 'session-state', state: 'idle' };
  // `_seq` is dropped without refusing the item.
  expect(RawRecordSchema.safeParse(acp({ ...state, _seq: 1 })).data).toEqual(acp(state));
});
