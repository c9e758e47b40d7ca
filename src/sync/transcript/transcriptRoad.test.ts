/** One transcript, from the rows that a machine keeps to the rows that a person reads. */
import { expect, test } from 'vitest';
import { createStorage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { ChatItem } from './items/chatItems';
import { normalizedOf, type PersistedRow, parsedChronological } from './records/persistedRows';
import type { DisplayMessage } from './reducer/reducerTypes';

const rows: PersistedRow[] = [];

function add(id: string, role: PersistedRow['role'], text: string): void {
  // Both values are taken before the push, so the first row gets seq 0 and time 1000, the next 1
  // and 1001.
  rows.push({ id, seq: rows.length, createdAt: 1000 + rows.length, role, text });
}

const addItem = (id: string, data: object) =>
  add(id, 'assistant', record({ type: 'acp', provider: 'norvo', data }));
const addOutput = (id: string, data: object) => add(id, 'assistant', record({ type: 'output', data }));
const record = (content: object) => JSON.stringify({ role: 'agent', content });

add('ask', 'user', 'Tidy the notes, please');
addItem('started', { type: 'task_started', id: 'turn' });
addItem('think', { type: 'thinking', text: 'Where are they?' });
// The result below names `callId`, "c1", and not the item's own id.
addItem('call', {
  type: 'tool-call',
  id: 'call',
  callId: 'c1',
  name: 'Read',
  input: { file_path: '/notes/a.md' },
});
addItem('result', { type: 'tool-result', id: 'result', callId: 'c1', output: 'Milk' });
// One record that says something and works on.
addOutput('both', {
  type: 'assistant',
  uuid: 'u1',
  message: {
    role: 'assistant',
    model: 'm',
    content: [
      { type: 'text', text: 'Found them.' },
      { type: 'tool_use', id: 'c2', name: 'Task', input: { prompt: 'Sort the notes' } },
    ],
  },
});
// The next two rows name c2 as their parent call, so they belong to the sub-agent and must not
// show up as items of the main conversation.
addOutput('side root', {
  type: 'user',
  uuid: 's1',
  parent_tool_use_id: 'c2',
  message: { role: 'user', content: 'Sort the notes' },
});
addOutput('side answer', {
  type: 'assistant',
  uuid: 's2',
  parentUuid: 's1',
  parent_tool_use_id: 'c2',
  message: { role: 'assistant', model: 'm', content: [{ type: 'text', text: 'Sorted' }] },
});
// Without a parent call this row is part of the main chain, where its result completes the Task
// row.
addOutput('side done', {
  type: 'user',
  uuid: 'u2',
  message: {
    role: 'user',
    content: [
      {
        type: 'tool_result',
        tool_use_id: 'c2',
        content: [{ type: 'text', text: 'All sorted' }, { type: 'image' }],
      },
    ],
  },
});
addItem('answer', { type: 'message', message: 'Your notes are tidy.' });
addItem('complete', { type: 'task_complete', id: 'turn' });

/**
 * A group becomes one bracketed string, so the expected list also fixes where groups begin and
 * end.
 */
function describe(item: ChatItem): string {
  switch (item.kind) {
    case 'tool-group':
      return `[${item.messages.map(describeMessage).join(', ')}]`;
    case 'tool-image-strip':
      return 'pictures';
    default:
      return describeMessage(item);
  }
}

function describeMessage(message: DisplayMessage): string {
  if (message.kind === 'agent-event') return message.event.type;
  if (message.kind !== 'tool-call') return message.text;
  return `${message.tool.name} ${message.tool.state}`;
}

/**
 * Eleven rows give five items: the record "both" is split into its text and its Task call, the
 * start and end of the turn leave no item, and "Sorted" stays out because it is the sub-agent's.
 */
const conversation = [
  'Tidy the notes, please',
  '[Where are they?, Read completed]',
  'Found them.',
  '[Task completed]',
  'Your notes are tidy.',
];

/** Written by a machine whose clock was set back meanwhile. */
const setBack = rows.map((row, index) => ({ ...row, createdAt: row.createdAt - (index < 4 ? 0 : 100) }));

// The cut at 5 falls just before "both", so the newer page holds the Task call with its whole side
// chain, and the older one the question and the Read call. With the clock set back, the result of
// Read has time 904 although its call has 1003, so sorting by time alone would put the result
// first.
test.each([
  ['at once', [rows]],
  ['row by row', rows.map((row) => [row])],
  ['in two pages, the newer one first', [rows.slice(5), rows.slice(0, 5)]],
  ['at once, after the clock was set back,', [setBack]],
  ['row by row, while the clock is set back,', setBack.map((row) => [row])],
  ['in two pages, after the clock was set back,', [setBack.slice(5), setBack.slice(0, 5)]],
])('a transcript that comes %s reads the same', (_case, pages) => {
  // Every case fills a store of its own, so no rows of an earlier case can complete the
  // transcript.
  const storage = createStorage();
  const { applySessions, upsertSessionMessages } = storage.getState();
  applySessions([sessionRow({ id: 's' })]);
  // Each page is parsed and applied on its own. Row by row, a result thus arrives in a later
  // update than its call, and has to change a row that the store already shows.
  for (const page of pages) {
    upsertSessionMessages('s', normalizedOf(parsedChronological(page, 'oldest-first')));
  }
  const transcript = storage.getState().sessionMessages.get('s');
  expect(transcript?.chatItems.map(describe)).toEqual(conversation);
  // "Found them." is agent text too, but work follows it in the same turn, so only the last answer
  // counts as final.
  expect([...(transcript?.turnFinalAgentTextIds ?? [])]).toEqual(['answer#0']);
  // Ids must differ even between the two items that come from the one record "both".
  expect(new Set(transcript?.chatItems.map(({ id }) => id)).size).toBe(conversation.length);
});
