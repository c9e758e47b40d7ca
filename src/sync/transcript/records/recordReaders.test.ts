/*
 * Checks the readers that turn one stored record, payload or pushed row into facts about a
 * session, and the helpers that fold such facts into what is already held. Records for the task
 * reader pass through the schema first, so those cases cover schema and reader together; the other
 * readers get plain objects and check the fields themselves. The merge helpers are compared by
 * identity as well as by value, because returning the same array or map is how they report that
 * nothing changed.
 */
import { expect, test } from 'vitest';
import { type RawRecord, RawRecordSchema } from './rawRecord';
import {
  collapsePersistedUsageUpdates,
  extractTaskLifecycleEntry,
  mergePersistedSessionArtifact,
  normalizeContextUsagePayload,
  normalizePromptSuggestions,
  normalizeTokenCountPayload,
  parseAppendedLocalSessionMessage,
  persistedSessionArtifact,
  recordArtifactCall,
  type UsageUpdate,
} from './recordReaders';

/** The record after the validation that every stored record passes. */
function record(type: 'acp' | 'codex', data: object): RawRecord {
  const { data: checked } = RawRecordSchema.safeParse({
    role: 'agent',
    content: { type, provider: 'claude', data },
  });
  // A failed parse has no data. Throwing here keeps a bad fixture from passing as a record that is
  // merely not about a task.
  if (!checked) throw new Error('the record was refused');
  return checked;
}

// The padded " t1 " must come out as "t1", and "Failed " is trimmed and lowercased to "failed",
// which is not "completed" and so becomes an error. A missing status counts as completed.
test.each([
  {
    data: { type: 'task_started', id: ' t1 ', description: 'Build', task_type: 'shell' },
    entry: { state: 'running', startedAt: 9, description: 'Build', taskType: 'shell' },
  },
  {
    data: { type: 'task_complete', id: 't1', status: 'Failed ', summary: 'no luck' },
    entry: { state: 'error', completedAt: 9, summary: 'no luck', description: null, taskType: null },
  },
  { data: { type: 'task_complete', id: 't1' }, entry: { state: 'completed', completedAt: 9 } },
  { data: { type: 'turn_aborted', id: 't1' }, entry: { state: 'error', completedAt: 9 } },
])('$data.type shows the state of a task', ({ data, entry }) => {
  for (const type of ['acp', 'codex'] as const) {
    expect(extractTaskLifecycleEntry(record(type, data), 9)).toMatchObject({
      taskId: 't1',
      updatedAt: 9,
      ...entry,
    });
  }
});

test('a turn without a task id is no task', () => {
  expect(extractTaskLifecycleEntry(record('acp', { type: 'task_started', id: ' ' }), 9)).toBeNull();
  // The id alone is not enough: the record's type must also be one that reports a turn.
  expect(extractTaskLifecycleEntry(record('acp', { type: 'thinking', text: 'hm', id: 't1' }), 9)).toBeNull();
});

test('the context holds what was read, from the cache or not, but not what was written', () => {
  expect(
    normalizeTokenCountPayload({ input_tokens: 10, output_tokens: 5, cache_read_input_tokens: 3 }, 9),
  ).toEqual({
    inputTokens: 10,
    outputTokens: 5,
    cacheCreation: 0,
    cacheRead: 3,
    contextSize: 13,
    timestamp: 9,
  });
  // A missing output count refuses the whole payload, while the missing cache count above was
  // taken as zero.
  expect(normalizeTokenCountPayload({ input_tokens: 10 }, 9)).toBeNull();
});

test.each([
  [
    { total_tokens: 0, max_tokens: 0 },
    { contextTokens: 0, timestamp: 9 },
  ],
  [
    { total_tokens: 7, max_tokens: 100, auto_compact_token_limit: 80 },
    { contextTokens: 7, contextWindowTokens: 100, autoCompactTokenLimit: 80, timestamp: 9 },
  ],
  [{ total_tokens: -1 }, null],
  [{ total_tokens: Number.POSITIVE_INFINITY }, null],
])('context usage %j', (data, usage) => {
  // Strict equality tells an absent key from one set to undefined, so a limit of 0 must leave its
  // key out.
  expect(normalizeContextUsagePayload(data, 9)).toStrictEqual(usage);
});

test('of each kind of usage the newest is written, in the order received', () => {
  const context = (timestamp: number): UsageUpdate => ({
    kind: 'context-usage',
    usage: { contextTokens: 1, timestamp },
  });
  const tokens = (timestamp: number): UsageUpdate => ({
    kind: 'token-count',
    usage: { inputTokens: 1, outputTokens: 1, cacheCreation: 0, cacheRead: 0, contextSize: 1, timestamp },
  });
  // `late` and `tied` have equal contents, so only the identity check below can show which of them
  // was kept.
  const [late, early, tied] = [context(5), context(4), context(5)];
  const count = tokens(3);
  // The count at 3 is older than both context readings but survives, because age is compared
  // within one kind.
  expect(collapsePersistedUsageUpdates([late, count, early])).toEqual([late, count]);
  const [kept] = collapsePersistedUsageUpdates([late, tied]);
  expect(kept).toBe(tied);
});

test('blank suggestions clear the old ones; anything but a list changes nothing', () => {
  expect(normalizePromptSuggestions([' Go on ', 3, ' '])).toEqual(['Go on']);
  expect(normalizePromptSuggestions([' '])).toEqual([]);
  expect(normalizePromptSuggestions('Go on')).toBeUndefined();
});

test('an artifact is kept once, the newest, for its own session only', () => {
  const stored = { id: 'a', sessionId: 's', canonicalPath: '/a.md', updatedAtMs: 5, kind: 'text' };
  const artifact = persistedSessionArtifact('s', { artifact: stored });
  // A time that is not a number is read as 0, which makes this copy older than the stored 5.
  const older = persistedSessionArtifact('s', { artifact: { ...stored, updatedAtMs: 'long ago' } });
  const changed = persistedSessionArtifact('s', { artifact: { ...stored, kind: 'image' } });
  if (!artifact || !older || !changed) throw new Error('an artifact was refused');
  expect(artifact).toEqual(stored);
  expect(persistedSessionArtifact('other', { artifact: stored })).toBeNull();
  expect(persistedSessionArtifact('s', { artifact: { ...stored, canonicalPath: null } })).toBeNull();

  const artifacts = mergePersistedSessionArtifact([], artifact);
  expect(mergePersistedSessionArtifact(artifacts, { ...artifact })).toBe(artifacts);
  expect(mergePersistedSessionArtifact(artifacts, older)).toBe(artifacts);
  // The time is the same, 5, but the content differs, so the later arrival replaces the entry.
  expect(mergePersistedSessionArtifact(artifacts, changed)).toEqual([changed]);
});

test('each tool call is noted once for its artifact', () => {
  const calls = recordArtifactCall(new Map(), { id: 'a', toolCallId: 'c1' });
  expect(recordArtifactCall(calls, { id: 'a', toolCallId: 'c1' })).toBe(calls);
  // Without a tool call there is nothing to note, and the same map comes back.
  expect(recordArtifactCall(calls, { id: 'a' })).toBe(calls);
  expect(recordArtifactCall(calls, { id: 'a', toolCallId: 'c2' }).get('a')).toEqual(['c1', 'c2']);
});

test('a pushed row is read leniently beside its plain fields', () => {
  const row = { id: 'm', createdAt: 1, role: 'user', text: 'hi' };
  expect(parseAppendedLocalSessionMessage(row)).toEqual(row);
  // An empty attachment list and a reply without an excerpt are dropped, and the row itself
  // survives.
  expect(parseAppendedLocalSessionMessage({ ...row, attachments: [], replyTo: { messageId: 'q' } })).toEqual(
    row,
  );
  expect(
    parseAppendedLocalSessionMessage({
      ...row,
      attachments: [{ source: '/a/b.txt' }],
      replyTo: { messageId: null, excerpt: 'how?' },
    }),
  ).toEqual({ ...row, attachments: [{ source: '/a/b.txt' }], replyTo: { excerpt: 'how?' } });
  // The plain fields are strict: one of the wrong type refuses the row.
  expect(parseAppendedLocalSessionMessage({ ...row, createdAt: '1' })).toBeNull();
  expect(parseAppendedLocalSessionMessage({ ...row, role: 'system' })).toBeNull();
});
