/*
 * Checks the functions that give the message cache its data: parsing a stored text, merging rows
 * into an entry, choosing the first paint and naming keys. They take the time and the account as
 * arguments, so neither a clock nor a store is needed here. The generated rows have ids and times
 * that agree, so an id in an assertion also tells the row's place in the order.
 */
import { expect, test } from 'vitest';
import {
  firstPaintFromCache,
  isMessageCacheKey,
  isMessageCacheKeyOf,
  type MessageToCache,
  messageCacheKey,
  parseMessageCacheEntry,
  updateEntry,
} from './messageCacheEntry';

const row = (id: string, createdAt: number, more: Partial<MessageToCache> = {}): MessageToCache => ({
  id,
  createdAt,
  role: 'user',
  text: id,
  ...more,
});
const rows = (count: number) => Array.from({ length: count }, (_, index) => row(`m${index}`, index));

test('a stored entry keeps what qualifies, in order, and drops the rest', () => {
  const stored = {
    messages: [
      { ...row('late', 2), seq: 'x', attachments: [], replyTo: { messageId: 'early' } },
      { ...row('early', 1), seq: 7, attachments: [{ kind: 'image' }] },
      { ...row('no-role', 3), role: 'system' },
      { ...row('no-time', 4), createdAt: '4' },
      null,
    ],
    meta: { lastAccessedAt: 'yesterday' },
  };
  // Strict equality also rejects keys set to undefined, so the empty attachments and the
  // incomplete reply must be gone altogether. The missing `maxSeq` is made good from the highest
  // number kept, 7.
  expect(parseMessageCacheEntry(JSON.stringify(stored))).toStrictEqual({
    messages: [
      { id: 'early', seq: 7, createdAt: 1, role: 'user', text: 'early', attachments: [{ kind: 'image' }] },
      { id: 'late', seq: null, createdAt: 2, role: 'user', text: 'late' },
    ],
    meta: { lastAccessedAt: 0, maxSeq: 7 },
  });
});

test.each([
  ['no JSON', '{'],
  ['no entry', '{"messages":[]}'],
  ['too long', JSON.stringify({ messages: [], meta: {}, padding: 'x'.repeat(3_145_728) })],
])('a text that is %s is no entry', (_, text) => {
  expect(parseMessageCacheEntry(text)).toBeNull();
});

test('an entry keeps the newest page of the rows', () => {
  // The rows come in newest first, yet the page is sorted oldest first: of m0 to m59 the first ten
  // fall away.
  const { messages } = updateEntry(null, rows(60).reverse(), {}, 5);
  expect([messages.length, messages[0]?.id, messages.at(-1)?.id]).toEqual([50, 'm10', 'm59']);
});

test('the highest sequence number never falls, and unnumbered messages are counted', () => {
  const counted = updateEntry(null, rows(3), {}, 5);
  expect(counted.meta).toStrictEqual({ lastAccessedAt: 5, maxSeq: 3 });
  const numbered = updateEntry(
    counted,
    [row('x', 9, { seq: 40 })],
    { maxSeq: 41, hasOlderMessages: true },
    6,
  );
  // A single unnumbered row brings neither a higher number nor word of older messages, so 41 and
  // the flag carry over from the entry before.
  expect(updateEntry(numbered, rows(1), {}, 7).meta).toEqual({
    lastAccessedAt: 7,
    maxSeq: 41,
    hasOlderMessages: true,
  });
});

// Of 80 messages 30 stay unpainted, so there are older ones whatever the stored flag says.
test.each([
  { count: 80, hasOlderMessages: false, painted: 50, older: true },
  { count: 20, hasOlderMessages: false, painted: 20, older: false },
  { count: 20, hasOlderMessages: true, painted: 20, older: true },
])('the first paint of $count messages shows $painted', ({ count, hasOlderMessages, painted, older }) => {
  const messages = rows(count).map((message) => ({ ...message, seq: null }));
  const paint = firstPaintFromCache({ messages, meta: { lastAccessedAt: 0, maxSeq: 0, hasOlderMessages } });
  expect([paint.messages.length, paint.messages.at(-1), paint.hasOlderMessages]).toEqual([
    painted,
    messages.at(-1),
    older,
  ]);
});

test('keys belong to a session of one account; without an account the machine does not count', () => {
  expect(messageCacheKey(null, 'machine', 's1')).toBe('session:s1:messages');
  const key = messageCacheKey('scope', 'machine', 's1');
  expect(isMessageCacheKeyOf(key, 'scope', 's1')).toBe(true);
  for (const [scope, sessionId] of [
    ['other', 's1'],
    ['scope', 's2'],
    [null, 's1'],
  ] as const) {
    expect(isMessageCacheKeyOf(key, scope, sessionId)).toBe(false);
  }
  expect(isMessageCacheKeyOf('session:s1:messages', 'scope', 's1')).toBe(false);
});

test('keys of other kinds are no entries', () => {
  const key = messageCacheKey('scope', 'machine', 's1');
  // The cache removes what lies under an entry key and doesn't parse, so a key of another kind
  // that passed for an entry would lose its data.
  for (const other of [key.replace('session', 'project'), key.replace('messages', 'metadata')]) {
    expect([isMessageCacheKey(other), isMessageCacheKeyOf(other, 'scope', 's1')]).toEqual([false, false]);
  }
});
