import { describe, expect, test } from 'vitest';
import { testCard, wireQuestionCard } from '@/attention/cards.fixture';
import { agentText, thinking, toolCall, userText } from '../../transcript/items/displayMessages.fixture';
import type { ToolCall } from '../../transcript/reducer/reducerTypes';
import { nextWobbaProgress, wobbaProgressLines } from './progressLine';
import { cardLabel, humanizeIds, idNamesFor, isRawId, threadLabel } from './readableIds';
import { wobbaStepLabel } from './stepLabels';

describe('steps', () => {
  const browser = (input: object) => ({ name: 'browser', input });
  test.each<[{ name: string; input?: object }, string]>([
    [{ name: ' ' }, 'Doing a step'],
    [{ name: 'Bash', input: { description: 'List the files' } }, 'Running a command'],
    [{ name: 'LS' }, 'Looking at a folder'],
    [{ name: 'WebFetch', input: { url: 'https://www.garden.example/a' } }, 'Looking at garden.example'],
    [{ name: 'WebFetch', input: { url: 'garden' } }, 'Looking at a page'],
    [{ name: 'web_search', input: { query: 'beans' } }, 'Searching for beans'],
    [{ name: 'Grep', input: { pattern: 'beans' } }, 'Looking for beans'],
    [{ name: 'Read', input: { file_path: `/a/${'x'.repeat(50)}` } }, `Reading ${'x'.repeat(40)}…`],
    [{ name: 'Read', input: { description: 'Read the **list**. Then stop' } }, 'Read the list'],
    [{ name: 'Read', input: { description: 'Read src/app.ts' } }, 'Doing a step'],
    [browser({ command: 'click', args: { action: { kind: 'TYPE' } } }), 'Filling in the page'],
    [browser({ command: 'click' }), 'Clicking on the page'],
    [browser({ command: 'navigate', title: 'Beds' }), 'Using the page Beds'],
    [browser({ command: 'open', args: { url: 'http://a.example' } }), 'Opening a.example'],
  ])('%j', (tool, label) => expect(wobbaStepLabel(tool)).toBe(label));
});

describe('the progress of a turn', () => {
  const running = (id: string, tool: Partial<ToolCall>) => toolCall(id, { state: 'running', ...tool });

  test('the step stays between two tools and ends with the turn; a message that is being sent begins no turn', () => {
    const first = [userText('u1'), running('a', { name: 'Write' }), toolCall('b')];
    const writing = nextWobbaProgress(null, first);
    expect(writing).toMatchObject({ turnKey: 'u1', step: 'Writing a file' });

    const sending = { ...userText('u2'), meta: { deliveryState: 'sending' as const } };
    const after = [userText('u1'), toolCall('a', { name: 'Write' }), toolCall('b'), sending];
    expect(nextWobbaProgress(writing, after).step).toBe('Writing a file');
    expect(nextWobbaProgress(null, after).step).toBe('Reading a file');
    expect(nextWobbaProgress(writing, [...after, userText('u3')])).toMatchObject({
      turnKey: 'u3',
      step: null,
    });
  });

  test('web pages are counted apart from files, and thoughts not at all', () => {
    const fetched = (id: string) => toolCall(id, { name: 'WebFetch' });
    const counts = (...items: Parameters<typeof nextWobbaProgress>[1]) =>
      nextWobbaProgress(null, items).summary;
    expect(counts(toolCall('a'), fetched('b'), fetched('c'))).toBe('1 file、2 web pages');
    expect(counts(fetched('b'), toolCall('s', { name: 'Bash' }))).toBe('1 web page、1 command');
    expect(counts(thinking('t'), agentText('x'))).toBeNull();
  });

  test('without a step the line shows the to-do in progress', () => {
    const report = { ...userText('owner-report:a:t1'), text: '[Task Complete] x s-1' };
    const line = (items: Parameters<typeof nextWobbaProgress>[1], state = {}) =>
      wobbaProgressLines(nextWobbaProgress(null, items), state).step;
    const todo = { streamingThinking: true, inProgressTodo: '**Water** the beds. Twice' };
    expect(line([report], todo)).toBe('Organizing the result…');
    expect(line([userText('u')], todo)).toBe('Working on: Water the beds…');
    expect(line([userText('u')])).toBe('Thinking about how to do it…');
    expect(line([running('a', {})], { thinkingStatus: 'compressing' })).toBe('Organizing the context…');
  });
});

describe('names in place of ids', () => {
  const UUID = '0A1B2C3D-0000-4000-8000-000000000000';
  test.each([
    [' ', true],
    ['fix-login-a1b2c3', true],
    [UUID, true],
    ['mine', true],
    ['Fix login', false],
    ['card_ab1', false],
    [`About ${UUID}`, false],
  ])('%j is only an id: %s', (text, isId) => expect(isRawId(text, 'mine')).toBe(isId));

  const thread = (threadId: string, title = threadId) => ({ threadId, title, createdAtMs: 0 });

  test('a title that is only an id gives way to what the card asks, or to a plain word', () => {
    const asks = testCard({ id: 'card_123456', ...wireQuestionCard({ id: 'Deploy now' }) });
    const entry = { cardId: 'card_123456', title: 'card_123456' };
    expect(cardLabel(entry, asks)).toBe('Deploy now?');
    expect(cardLabel(entry)).toBe('a decision card');
    expect(cardLabel({ ...entry, title: '🌱'.repeat(61) })).toBe(`${'🌱'.repeat(60)}…`);
    expect(threadLabel(thread('t-1'))).toBe('a thread');
  });

  test('a note reads with names, also where one id begins another', () => {
    const unlinked = { threads: [thread('t-1', 'Dig'), thread('t-12', 'Sow'), thread(UUID)], cards: [] };
    const names = idNamesFor({ items: [], unlinked }, []);
    expect(humanizeIds(`t-12 after t-1, ${UUID}, todo_abcd and card_123456`, names)).toBe(
      '“Sow” after “Dig”, a thread, a task and a decision card',
    );
  });
});
