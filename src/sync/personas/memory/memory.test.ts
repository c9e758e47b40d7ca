/*
 * Runs the memory client and its record readers against a spy on the socket's machineRPC. Replies
 * are queued one by one and used up in the order of the requests, so each test must queue them in
 * the order in which the client asks. The recorded parameters then show which memory was
 * addressed, and the results show how incomplete rows are repaired or dropped.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../../apiSocket';
import {
  fetchMemoryActivity,
  fetchMemoryTopicSections,
  fetchPendingProposals,
  fetchSearchCapable,
  searchMemory,
} from './memoryClient';
import { appendTopicRows, mergeActivity, needsTopicFetch, stripFrontmatter } from './memoryRecords';

const machine = vi.spyOn(apiSocket, 'machineRPC');
const answer = (data: unknown) => machine.mockResolvedValueOnce({ success: true, data });
const calls = () => machine.mock.calls.map(([, , params]) => params);

beforeEach(() => {
  machine.mockReset();
});

test('activity without a time is left out, and an unknown kind or status gets the default', async () => {
  // 'a' keeps its session and has its time '5' turned into 5. 'b' falls back to a note and so
  // loses its session. The others lack a string id or a usable time; null is refused before the
  // coercion, which would make it 0.
  answer({
    items: [
      { id: 'a', kind: 'thread', status: 'failed', title: 7, pages: ['x'], atMs: '5', sessionId: 's' },
      { id: 'b', kind: 'vision', status: 'lost', atMs: 6, sessionId: 's' },
      { id: 3, atMs: 1 },
      { id: 'c', atMs: 'soon' },
      { id: 'd', atMs: null },
      null,
    ],
  });
  const items = await fetchMemoryActivity('m', '/p');
  expect(items).toMatchObject([
    { id: 'a', status: 'failed', title: '7', atMs: 5, sessionId: 's' },
    { id: 'b', kind: 'note', status: 'done', title: '', pages: [], sessionId: null },
  ]);
  // The copies have the same ids, so the first list wins and no title becomes 'copy'. Time 6 sorts
  // before 5, which puts the empty title of 'b' first.
  const copies = items.map((item) => ({ ...item, title: 'copy' }));
  expect(mergeActivity(items, copies).map(({ title }) => title)).toEqual(['', '7']);

  for (const failure of [{ success: false }, null]) {
    machine.mockResolvedValueOnce(failure);
    await expect(fetchMemoryActivity('m', null)).rejects.toThrow('norvo.memory activity failed');
  }
  expect(calls()).toMatchObject([
    { pluginId: 'norvo.memory', params: { project_dir: '/p', days: 14, limit: 80 } },
    { params: { scope: 'global' } },
    { params: { scope: 'global' } },
  ]);
});

test('proposals come from both memories, newest first', async () => {
  const proposal = (id: string, atMs?: number, status = 'pending') => ({ id, atMs, status });
  // The first reply goes to the private memory, the second to the global one. 'old' has no time
  // and counts as 0, so it follows 'new' with 5.
  answer({ proposals: [proposal('old'), proposal('done', 9, 'accepted')] });
  answer({ proposals: [proposal('new', 5)] });
  expect(await fetchPendingProposals('m', '/p')).toMatchObject([
    { id: 'new', scope: 'global' },
    { id: 'old', scope: 'private' },
  ]);
  // An empty folder means the global memory only, so one reply is enough.
  answer({});
  expect(await fetchPendingProposals('m', '')).toEqual([]);
  expect(calls().map((params) => params?.params)).toEqual([
    { project_dir: '/p', scope: 'private', status: 'pending' },
    { scope: 'global', status: 'pending' },
    { scope: 'global', status: 'pending' },
  ]);
});

test('a group loads more only where the plugin has not sent all pages', async () => {
  const topics = ['a', 'b', 'c'].map((path) => ({ path, scope: 'global', group: 'project' }));
  const counts = [
    { group: 'project', count: 40 },
    { group: 'user', count: 2 },
  ];
  answer({ topics, groups: counts });
  answer({ topics });
  const paged = await fetchMemoryTopicSections('m', null);
  const whole = await fetchMemoryTopicSections('m', null);
  expect([paged, whole].map(({ groups }) => groups.map(({ count, rows }) => [count, rows.length]))).toEqual([
    [
      [40, 3],
      [2, 0],
    ],
    [[3, 3]],
  ]);
  // With a limit of 20, 'project' has 3 rows of min(20, 40) and 'user' has 0 of min(20, 2), so
  // both must load. Without counts nothing is fetched, however few rows there are.
  const needs = (sections: typeof paged) =>
    sections.groups.map((group) => needsTopicFetch(sections, group, 20));
  expect([needs(paged), needs(whole)]).toEqual([[true, true], [false]]);

  const rows = paged.groups[0]?.rows ?? [];
  const [first] = rows;
  if (!first) throw new Error('no topic');
  // Scope and path together identify a topic: the repeated one is skipped, its private namesake is
  // added, and 3 rows become 4.
  expect(appendTopicRows(rows, [first, { ...first, scope: 'private' }])).toHaveLength(4);
});

test('a machine that cannot search is asked again, one that can is not', async () => {
  // Three replies serve four calls. The 0 and the rejection both give false and are not cached;
  // the 1 is cached, so the fourth call sends nothing.
  answer({ search: 0 });
  machine.mockRejectedValueOnce(new Error('offline'));
  answer({ search: 1 });
  const answers = [];
  for (let time = 0; time < 4; time += 1) answers.push(await fetchSearchCapable('m'));
  expect(answers).toEqual([false, false, true, true]);
  answer({ results: [{ title: 'no path' }] });
  expect(await searchMemory('m', null, 'x')).toEqual({ results: [], total: 0, truncated: false });
});

// The closing line is searched from index 4, so a block with nothing between its markers is left
// alone. Blanks after the marker go only if a line break follows them.
test.each([
  ['---\ntitle: x\n---\n\n \nText', 'Text'],
  ['---\na\n---  Text', '  Text'],
  ['---\nnever closed', '---\nnever closed'],
  ['---\n---\nText', '---\n---\nText'],
  ['Text\n---\n', 'Text\n---\n'],
])('the text of %j', (page, text) => expect(stripFrontmatter(page)).toBe(text));
