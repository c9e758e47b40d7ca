/*
 * Checks the functions that turn raw tool calls, results and messages into what the tool views
 * show: terminal output, search values, memories, task graphs, sub-agent steps, lists of what is
 * left to do, and thread titles. Most cases are tables of odd input, since agents and tools may
 * send blank, missing or wrongly typed fields. The fixtures agentText, userText and toolCall build
 * the messages.
 */
import { expect, test } from 'vitest';
import { agentText, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { cleanMemoryPath, memoryScope, parseMemoryList, parseRecallResults } from './memoryResults';
import { dispatchLineTitle, readTodoCall, taskEntries } from './planReading';
import { compactValue, expandCount } from './searchText';
import { countLines, getTerminalInteraction, shellResultOutput, terminalText } from './shellOutput';
import { buildLayout, collectTimeline, computeLayers, readGraphTasks } from './taskGraphLayout';

// A blank message gives way to the question, but a text that is used keeps its spaces. An object
// without a usable prompt still counts as a request; a blank string doesn't.
test.each<[unknown, unknown]>([
  ['Name? ', ['Name? ', null, null]],
  [{ message: ' ', question: 'Go on?', request_id: 'r', hint: 'y/n' }, ['Go on?', 'y/n', 'r']],
  [{ prompt: 7 }, [null, null, null]],
  [' ', null],
  [null, null],
])('the question in %j', (request, expected) => {
  const read = getTerminalInteraction(request);
  expect(read && [read.prompt, read.placeholder, read.requestId]).toEqual(expected);
});

// An object without stdout or stderr is shown as JSON if the call completed. A failed call has
// output only if its result is text, and a running one has none yet.
test.each<[Partial<ToolCall>, unknown]>([
  [{ result: 'a\nb' }, ['a\nb', null, null]],
  [{ result: { stdout: 'x', stderr: 'warn' } }, ['x', 'warn', null]],
  [{ result: { code: 1 } }, ['{"code":1}', null, null]],
  [{ state: 'error', result: 'no such file' }, [null, null, 'no such file']],
  [{ state: 'error', result: { code: 1 } }, null],
  [{ state: 'running', result: 'early' }, null],
  [{}, null],
])('the output of %j', (call, expected) => {
  const output = shellResultOutput({ state: 'completed', ...call });
  expect(output && [output.stdout, output.stderr, output.error]).toEqual(expected);
});

test('a terminal shows the words of an output, without the marks that are for itself', () => {
  // A lone carriage return also starts a line, and so does the final line break: the last text
  // counts as "a", "b" and an empty line.
  expect(['a', 'a\r\nb', 'a\rb\n'].map(countLines)).toEqual([1, 2, 3]);
  // The "[0m" without an escape character is ordinary text and stays, while the escape sequence
  // that breaks off at the end is dropped.
  expect(terminalText('\u001b]0;title\u0007\u001b[1;32mok\u001b[0m\r\n[0m\u001b[3')).toBe('ok\n[0m');
});

test('search values and lengths are shown in short form', () => {
  // Zero and false are values to show; blank text, null and objects are not.
  expect([' a ', ' ', 0, false, null, {}].map(compactValue)).toEqual([' a ', null, '0', 'false', null, null]);
  expect([1201, 1250].map((length) => expandCount('x'.repeat(length)))).toEqual(['1.2', '1.3']);
});

test('recalled memories are read with their score; what has no header is left out', () => {
  // The brackets in "a (b).md" belong to the path, as only the last "(score:" opens the score. The
  // line "--- a line of its own" ends the first memory's content and is dropped, having no closing
  // dashes. Of ".35.1" the number parser reads 0.35, and the last entry has a score but no path.
  const text = `--- [private:scout] notes/a (b).md (score: 0.82) ---
water it
--- a line of its own
--- [global] b.md (score:.35.1) ---
---
--- (score: 1) ---
no path`;
  expect(parseRecallResults(text)).toEqual([
    { path: '[private:scout] notes/a (b).md', score: 0.82, content: 'water it' },
    { path: '[global] b.md', score: 0.35, content: '' },
  ]);
  // An entry must begin with "- " at the very start of its line, which " -b" does not.
  expect(parseMemoryList('Files:\n- [global] a.md \n -b')).toEqual(['[global] a.md']);
});

test.each([
  ['[private:scout] a.md', 'a.md', true, 'scout'],
  ['[private:my-agent] a.md', '[private:my-agent] a.md', true, 'my-agent'],
  ['[private] a.md', 'a.md', true, null],
  ['[global]  a.md', 'a.md', false, null],
])('the scope of %j', (path, shown, isPrivate, owner) => {
  expect([cleanMemoryPath(path), memoryScope(path)]).toEqual([shown, { isPrivate, owner }]);
});

// Searched from each of its starts, such a text takes longer than a test may.
test.each([' ', '(score:', '[private:', '---', '--- ', '\u001b[', '\u001b]'])(
  'megabytes of %j are read in one go',
  (piece) => {
    // The leading "--- " gives terminalText something to keep even where the repeated piece is the
    // start of an escape sequence.
    const text = `--- ${piece.repeat(300_000)}---\n`;
    expect(parseRecallResults(text)).toEqual([]);
    expect(memoryScope(text).owner).toBeNull();
    expect(terminalText(text).length).toBeGreaterThan(0);
  },
);

test('each task stands below those that it waits for; a task that can never start is left out', () => {
  // The tasks x and y wait for each other and z waits for a task that isn't in the list, so none
  // of them gets a layer. The string is no task at all.
  const tasks = readGraphTasks([
    { id: 'a' },
    { id: 'b', depends_on: ['a'] },
    { id: 'c', depends_on: ['a', 'b'], machine: 'desk' },
    { id: 'd', depends_on: [] },
    { id: 'x', depends_on: ['y'] },
    { id: 'y', depends_on: ['x'] },
    { id: 'z', depends_on: ['gone'] },
    'no task',
  ]);
  const layers = computeLayers(tasks);
  expect(layers.map((layer) => layer.map(({ id }) => id))).toEqual([['a', 'd'], ['b'], ['c']]);
  const layout = buildLayout(layers, { width: 120, height: 30 });
  // Two boxes of 120 with 16 between them and 12 at each side make 280. Three rows of 30 with gaps
  // of 36 and the same margins make 186.
  expect(layout).toMatchObject({ width: 280, height: 186 });
  expect(layout.tasks.map(({ x, y }) => [x, y])).toEqual([
    [12, 12],
    [148, 12],
    [12, 78],
    [12, 144],
  ]);
  expect(layout.arrows.map(({ from, to }) => from.id + to.id)).toEqual(['ab', 'ac', 'bc']);
  expect(layout.tasks.at(-1)?.location).toBe('🖥 desk');
});

test('a sub-agent shows its last steps, those of its own sub-agents among them', () => {
  const texts = Array.from({ length: 7 }, (_, index) => agentText(`${index}`, { text: ` ${index} ` }));
  // Plain objects inherit a property called "constructor", so a careless lookup by tool name would
  // find something. The title must be the name itself.
  const inner = toolCall(
    'call',
    { name: 'constructor' },
    { children: [agentText('in'), agentText('', { text: ' ' })] },
  );
  const chain = [...texts, inner, agentText('t', { isThinking: true })];
  // Only texts count here, the last six of them: the call adds no line of its own, but the text
  // inside it does.
  expect(collectTimeline(chain)).toEqual(['3', '4', '5', '6', 'done', 'done']);

  const { shown, hiddenCount } = taskEntries({ input: { summary: ' All dry ' } }, chain, null);
  // Seven texts, the call, the text inside it and the thinking make ten steps; the blank text is
  // none. The summary leaves room for seven, so three are hidden.
  expect([shown.length, hiddenCount]).toEqual([8, 3]);
  expect(shown.slice(-4)).toEqual([
    { kind: 'tool', id: 'call', title: 'constructor', state: 'completed' },
    { kind: 'text', id: 'in', text: 'done', isThinking: false },
    { kind: 'text', id: 't', text: 'done', isThinking: true },
    { kind: 'text', id: 'task-summary', text: 'All dry', isThinking: false },
  ]);
  expect(taskEntries({ input: null }, [userText('u')], null).shown).toHaveLength(1);
});

test('what is left to do comes from the newest list', () => {
  const todo = (content: string, status = 'pending') => ({ content, status });
  const input = { todos: [todo('a'), todo('b', 'completed')], explanation: ' First ' };
  expect(readTodoCall({ input })).toEqual({ explanation: 'First', todos: [todo('a')] });
  // The list in the result replaces the one in the input; the two are not merged.
  expect(readTodoCall({ input, result: { newTodos: [todo('c', 'in_progress')] } }).todos).toEqual([
    todo('c', 'in_progress'),
  ]);
  // Input and result that fit no schema give an empty reading instead of an error.
  expect(readTodoCall({ input: 'x', result: 'Done' })).toEqual({ explanation: null, todos: [] });
});

// The order is title, thread title, label, task. A path makes no title, and numbered names such as
// "task-12" are passed over. Of a task, only the words after the marker count, here up to the end
// of the first sentence.
test.each([
  [{ title: '/tmp/a', label: 'Sort' }, 'Dig', 'Dig'],
  [{ label: 'Sort', task: 'Water' }, 'task-12', 'Sort'],
  [{ task: 'You are a helper.\n[你的任务] Water the beds. Then rest.' }, 'Task_3', 'Water the beds'],
  ['x', null, 'Subtask'],
])('the title of %j', (input, threadTitle, title) => {
  expect(dispatchLineTitle(input, threadTitle)).toBe(title);
});
