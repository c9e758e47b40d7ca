/*
 * Exercises the text rules around a persona's threads and calls: reading call records and thread
 * reports, wording a dispatch, cleaning replies for people, and shortening titles and places.
 * Tables feed an input to a function and compare the exact output. Where a whole conversation
 * matters, fixture messages get explicit ids or times, since those decide the order and which
 * report or call a message belongs to.
 */
import { describe, expect, test } from 'vitest';
import { agentText, toolCall, userText } from '../../transcript/items/displayMessages.fixture';
import type { ToolCall } from '../../transcript/reducer/reducerTypes';
import { formatThreadLocationLabel } from '../workspaces/locationLabels';
import {
  callSummaryPoints,
  listCallRecords,
  parseCallRecord,
  parsePhoneDelegationWithCall,
} from './callRecords';
import { callSessionView, describeCallFailure } from './callTexts';
import {
  dispatchHandledDirectly,
  dispatchLineState,
  extractDispatchLocation,
  findDispatchedThread,
} from './dispatchLine';
import { reportPreview, splitMarkdownFences, wobbaFileRefs, wobbaPlainText } from './replyText';
import {
  parseThreadReport,
  reportedThreadIds,
  reportHeaderLabel,
  wobbaFailureFold,
  wobbaReportTitle,
} from './threadReports';
import { threadTitleFromText } from './threadTitle';

describe('calls', () => {
  test('a record gives its points, without headings and the note that nothing was assigned', () => {
    const record = parseCallRecord(
      '[通话记录] 时长 12:05 c-1 \n要点：\n- ask 用户\n\n• rest\n（这通电话没有交办任务）',
    );
    expect(record).toMatchObject({ duration: '12:05', callSessionId: 'c-1' });
    expect(record && callSummaryPoints(record)).toEqual(['ask you', 'rest']);
  });

  test.each(['12:5 c-1', '12:05  c-1', '12:05 c-1 more'])(
    'a header that ends in "%s" is no record',
    (end) => {
      expect(parseCallRecord(`[通话记录] 时长 ${end}`)).toBeNull();
    },
  );

  test.each([
    ['[电话 c-1] buy milk ', { words: 'buy milk', callSessionId: 'c-1' }],
    ['[电话]buy milk', { words: 'buy milk', callSessionId: null }],
    ['[电话 c-1]  ', null],
    ['see [电话] this', null],
  ])('instructions in "%s"', (text, expected) =>
    expect(parsePhoneDelegationWithCall(text)).toEqual(expected),
  );
});

describe('a call afterwards', () => {
  // The call id is the first three characters of the message id, so `c-1a` and `c-1b` are two
  // records of call `c-1`.
  const record = (id: string, createdAt: number, summary: string) => ({
    ...userText(id, createdAt),
    text: `[通话记录] 时长 2:05 ${id.slice(0, 3)}\n${summary}`,
  });
  const messages = [
    record('c-1a', 5, '- old'),
    record('c-2', 6, ''),
    record('c-1b', 9, 'Plan：\n- dig\n（none）'),
  ];

  test('its latest record counts, and the newest call stands first', () => {
    // Call `c-1` is represented by its record at 9, ahead of `c-2` at 6. An empty summary leaves
    // just the duration.
    expect(listCallRecords(messages).map(({ label }) => label)).toEqual(['Call, 2:05 · dig', 'Call, 2:05']);
  });

  test('it shows its own messages, else its record, else what the main conversation says of it', () => {
    const view = (metadata: object, count = 0) => callSessionView(metadata, 'c-1', count, messages);
    const liveCallRecord = { duration: '3:00', decisions: [' dig ', ' '], unresolved: [' '] };
    expect(view({ liveCallOf: ' ', liveCallRecord })).toBeNull();
    expect(view({ liveCallOf: ' main ', liveCallRecord }, 2)).toMatchObject({
      mainThreadId: 'main',
      showTranscript: true,
      sections: [],
    });
    // The duration 3:00 shows that the metadata's record beats the 2:05 in the messages. A list
    // with nothing but blanks gets no section.
    expect(view({ liveCallOf: 'main', liveCallRecord })).toMatchObject({
      duration: '3:00',
      sections: [{ title: 'Decisions', items: ['dig'] }],
    });
    expect(view({ liveCallOf: 'main' })).toMatchObject({
      duration: '2:05',
      sections: [{ title: 'Plan', items: ['dig'] }],
    });
  });

  const id = '0a1b2c3d-0000-4000-8000-000000000000';
  test.each([
    ['麦克风 权限 未开启', 'Calls are not turned on for Wobba.'],
    ['status 401', 'Sign in to make calls.'],
    ['Permission_Denied', 'Allow the app to use the microphone in the system settings.'],
    ['语音模型服务 is full', '语音模型服务 is full'],
    [`语音模型服务 ${id} timeout`, 'Could not connect in time. Check your connection, then try again.'],
    ['The voice model service ended the call: ws_close_1011', 'Could not call Wobba. Try again.'],
    [undefined, 'Could not call Wobba. Try again.'],
  ])('the failure %j', (message, text) => expect(describeCallFailure(message, ' ')).toBe(text));
});

describe('reports', () => {
  // A Chinese header names its child; for an English one the id has to come from the message id.
  // In `owner-report:a:b:t1#0` the part after the last colon is split off, giving `a:b`, so child
  // ids may contain colons. A message id of another form leaves null.
  test.each([
    [
      '[子会话完成] 你派出的子会话（慢）s-1 好了\n\nAll done',
      'm',
      { childSessionId: 's-1', status: 'done', result: 'All done' },
    ],
    ['[子会话受阻]本会话 s-2', 'm', { childSessionId: 's-2', status: 'failed', result: '' }],
    [
      '[Task Blocked] x\nError: no',
      'owner-report:a:b:t1#0',
      { childSessionId: 'a:b', status: 'failed', result: 'no' },
    ],
    ['[Task Complete]\nyes', 'other:a:t1', { childSessionId: null, status: 'done', result: 'yes' }],
    ['About [Task Complete]', 'm', null],
  ])('%j', (text, id, expected) => expect(parseThreadReport(text, id)).toEqual(expected));

  test.each([
    ['[Task Complete] Count the seeds s-1\nDone', 'Count the seeds'],
    ['[Task Failed] Worker s-1', null],
    ['[Task Failed] task_12 s-1', null],
    ['[Task Complete] s-1', null],
  ])('the name in %j', (text, name) => expect(reportHeaderLabel(text)).toBe(name));

  // `task-3` is passed over as generic, so the header's name is used. A result serves as title
  // when its first sentence is short, here 5 characters against a limit of 16, and doesn't look
  // technical, as `code 404` does.
  test.each([
    ['Dig', 'Count', 'x', 'Dig'],
    ['task-3', 'Count', 'x', 'Count'],
    [null, null, '已经写好了。还有别的', '已经写好了'],
    [null, null, 'code 404', 'This task'],
  ])('the title from %j, %j and %j', (thread, header, result, title) => {
    expect(wobbaReportTitle(thread, header, result)).toBe(title);
  });

  test('an error is folded while it repeats, and shows again after a reply', () => {
    const failed = (id: string, code = 'E') =>
      agentText(id, { error: { message: '', recoverable: false, code } });
    const report = { ...userText('report'), text: '[Task Failed] x s-1' };
    const messages = [
      failed('1'),
      report,
      failed('2'),
      failed('3', 'F'),
      failed('4'),
      agentText('ok'),
      failed('5'),
    ];
    // The failed report is hidden but isn't a reply, so error 2 still repeats 1. Error 3 has
    // another code and stays; 4 repeats 1 despite the different error in between. The reply clears
    // what was seen, so 5 stays.
    expect([...wobbaFailureFold(messages)]).toEqual(['report', '2', '4']);
  });
});

describe('dispatches', () => {
  // Both threads share a group, so a match by group gives the first. Its id is long enough, in hex
  // digits and hyphens, for the search in prose.
  const threads = [
    { threadId: 'deadbeef-1', groupId: 'g' },
    { threadId: 's-2', groupId: 'g' },
  ];
  test.each([
    ['{"session_id":" s-2 ","group_id":"g"}', 's-2'],
    ['Started. Session ID: "deadbeef-1"', 'deadbeef-1'],
    [{ sessionId: 'gone', group_id: 'g' }, 'deadbeef-1'],
    [{ sessionId: 's-3', group_id: '' }, undefined],
    ['null', undefined],
    [undefined, undefined],
  ])('the thread that %j tells of', (result, id) => {
    expect(findDispatchedThread(result, threads)?.threadId).toBe(id);
  });

  // An empty list and a zero both count as nothing started. A missing field doesn't, hence
  // `running` for the row with `queued_tasks` alone.
  const nothing = { started_tasks: [], queued_tasks: 0 };
  test.each<[Partial<ToolCall>, boolean, string]>([
    [{ permission: { id: 'p', status: 'pending' } }, false, 'waiting Needs your permission'],
    [{ permission: { id: 'p', status: 'denied' } }, true, 'done Handled directly'],
    [{ result: JSON.stringify(nothing) }, false, 'waiting Not started'],
    [{ result: { queued_tasks: 0 } }, false, 'running'],
    [{ state: 'error', result: 'host: permission DENIED' }, false, 'waiting Not started'],
    [{ state: 'error', result: 'out of memory' }, true, 'failed'],
  ])('the line of %j', (tool, handledDirectly, line) => {
    const call = toolCall('d', { state: 'running', ...tool }).tool;
    const { status, label } = dispatchLineState(call, null, { handledDirectly });
    expect([status, label].filter(Boolean).join(' ')).toBe(line);
    expect(dispatchLineState(call, { status: 'stopped' })).toEqual({ status: 'stopped' });
  });

  test('a persona did the work itself when it completed some before the user spoke again', () => {
    const at = (createdAt: number, tool: Partial<ToolCall>) => toolCall(`${createdAt}`, tool, { createdAt });
    const edit = { name: 'edit', state: 'completed' } as const;
    const handled = (...messages: Parameters<typeof dispatchHandledDirectly>[1]) =>
      dispatchHandledDirectly({ createdAt: 5 }, messages);
    // Messages are sorted by time first, and a read isn't work that counts, so the edit at 7 is
    // the next entry after 5.
    expect(handled(userText('u', 9), at(7, edit), at(6, { name: 'read' }))).toBe(true);
    expect(handled(userText('u', 6), at(7, edit))).toBe(false);
    expect(handled(at(5, edit), at(7, { ...edit, state: 'error' }))).toBe(false);
  });

  test('a thread that has reported is known by the record of its report', () => {
    const report = { ...userText('owner-report:a:b:t1#0'), text: '[Task Complete] x s-1' };
    expect([...reportedThreadIds([agentText('a'), userText('b'), report])]).toEqual(['a:b']);
  });

  // A single task's place is used when the call itself gives none; two tasks give null. Once the
  // call has a workdir, its task's machine isn't merged in. The thread's record wins field by
  // field: its workdir joins the call's machine.
  test.each([
    [{ tasks: [{ cwd: '/opt/x', machine: ' desk ' }] }, undefined, '🖥 desk · /opt/x'],
    [{ workdir: '/opt/x', tasks: [{ machine: 'desk' }] }, undefined, '/opt/x'],
    [{ workdir: '/opt/x', machine: 'desk' }, { workdir: '/opt/y' }, '🖥 desk · /opt/y'],
    [{ tasks: [{ machine: 'a' }, { machine: 'b' }] }, undefined, null],
    ['x', undefined, null],
  ])('the place of %j in thread %j', (input, thread, label) => {
    expect(extractDispatchLocation(input, thread)).toBe(label);
  });
});

// The seedlings are cut after 40 whole characters, although each takes two UTF-16 units, so no
// character is split.
test.each([
  ['## 写一份周报（用 markdown）。然后发给我', '写一份周报'],
  ['/tmp/a ~/b\n1. Fix **the** [login](http://x) in ./src/app.ts. Then test', 'Fix the login in Then test'],
  ['- Update v1.2 (see /etc/hosts), ', 'Update v1.2'],
  ['(only an aside)', 'only an aside'],
  ['🌱'.repeat(50), `${'🌱'.repeat(40)}…`],
])('the title of %j', (text, title) => expect(threadTitleFromText(text)).toBe(title));

describe('replies', () => {
  // Prose must land at even indexes, so a text that opens with a fence starts with an empty piece.
  // A fence line with an info string can't close a block, which then runs to the end and gets an
  // empty piece after it.
  test.each([
    ['', ['']],
    ['a\n```js\nb\n```\nc', ['a\n', '```js\nb\n```\n', 'c']],
    ['```\n```ui\nb', ['', '```\n```ui\nb', '']],
  ])('the fences of %j', (text, pieces) => expect(splitMarkdownFences(text)).toEqual(pieces));

  // In `to=/tmp,as=/a/b.md` the comma and equals sign belong to the path, so it is one word ending
  // in `b.md`. Dropping a label line can leave three line breaks in a row, which are reduced to
  // two.
  test.each([
    ['Saved to `/home/a/out/report.md` in ~/work/out/', 'Saved to report.md in out'],
    ['See https://example.com/a/b.html and/or this', 'See https://example.com/a/b.html and/or this'],
    ['Done\n\n- **文件路径**：/a/b.md\n\n> quoted', 'Done\n\nquoted'],
    ['Done\r\n路径：/a/b.md\r\nBye', 'Done\r\nBye'],
    ['to=/tmp,as=/a/b.md', 'to=b.md'],
    ['It was (Permission denied: host denied tool) again', 'It was Not approved again'],
    ['It said host denied tool twice', 'It said Not approved twice'],
    ['```\n> `x` /a/b.md\n```', '```\n> `x` /a/b.md\n```'],
  ])('the plain form of %j', (text, plain) => expect(wobbaPlainText(text)).toBe(plain));

  // Searched from each of its starts, such a word takes longer than a test may.
  test.each(['=/a', ':/', '=~'])('a word of megabytes of %j is read in one go', (piece) => {
    // The closing `//` keeps a folder name from matching at the end, so the word has to come out
    // unchanged.
    const data = `${piece.repeat(2_000_000)}//`;
    // Compared inside the expectation so that a failure reports a boolean, not megabytes.
    expect(wobbaPlainText(`${data} in /a/b.md`) === `${data} in b.md`).toBe(true);
  });

  test('each file is referred to once, and a bare name by its known path', () => {
    // `/b/x.md` loses to the earlier file of the same name. `z.txt` is found through the known
    // paths alone, as it has no label.
    const text = 'See /a/x.md and /a/x.md or /b/x.md\n保存位置：`y.csv`\nand z.txt';
    expect(wobbaFileRefs(text, ['/k/y.csv', '/k/z.txt', '/k/no.txt'])).toEqual([
      '/a/x.md',
      '/k/y.csv',
      '/k/z.txt',
    ]);
  });

  test('a preview skips marks and rules', () => {
    // Rules are removed before lines are counted, so `two` is the third line and `three` falls
    // beyond the default limit.
    expect(reportPreview('# **Found**\n---\n|:--|--|\n- [one](u)\n2. two\nthree')).toBe('Found\none\ntwo');
  });
});

// `/srv/anna` begins with the letters of the home `/srv/ann` but isn't inside it, so it stays in
// full. The home folder itself gives null.
test.each([
  [{ machine: ' desk ', workdir: '/Users/ann/code/x/' }, '🖥 desk · ~/code/x'],
  [{ workdir: 'C:\\Users\\ann\\code\\x' }, '~/code/x'],
  [{ workdir: '/srv/anna/x', homeDir: '/srv/ann' }, '/srv/anna/x'],
  [{ workdir: '/opt/some/very/long/way/down/to/src/components' }, '/…/src/components'],
  [{ machine: 'desk', workdir: '/home/ann/.norvo-host/wobba/a' }, '🖥 desk'],
  [{ workdir: '/srv/ann/', homeDir: '/srv/ann' }, null],
])('the location of %j', (place, label) => expect(formatThreadLocationLabel(place)).toBe(label));

test('a path of megabytes is cut before it is searched', () => {
  expect(formatThreadLocationLabel({ workdir: `/a${'/'.repeat(1_000_000)}b` })).toBe('/a');
});
