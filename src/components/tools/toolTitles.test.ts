import { expect, test } from 'vitest';
import {
  browserCommandSubtitle,
  browserCommandTitle,
  computerUseSubtitle,
  computerUseTitle,
  phoneUseSubtitle,
  phoneUseTitle,
} from './deviceToolTitles';
import {
  editCountStatus,
  fetchDescription,
  multiEditTitle,
  planDescription,
  readFileTitle,
  readLocationsTitle,
  runsTitle,
  scheduleSubtitle,
  terminalDescription,
  toolCallEditTitle,
  truncateForSubtitle,
} from './toolTitles';

const contextOf = (input: unknown) => ({
  tool: {
    name: 'tool',
    input,
    state: 'running' as const,
    createdAt: 0,
    startedAt: null,
    completedAt: null,
    description: null,
  },
  metadata: { path: '/proj', host: 'mac' },
});

const A = { file_path: '/proj/a.ts' };
const B = { locations: [{ path: '/proj/b.ts' }] };

test.each([
  [terminalDescription, { command: 'git status' }, 'Terminal(cmd: git)'],
  [terminalDescription, { command: 'x'.repeat(20) }, `Terminal(cmd: ${'x'.repeat(20)})`],
  [terminalDescription, { command: ' git status --short -b' }, 'Terminal(cmd:  git status --short ...)'],
  [terminalDescription, { command: ['ls'] }, 'Terminal'],
  [readFileTitle, { ...A, ...B }, 'a.ts'],
  [readLocationsTitle, { ...A, ...B }, 'b.ts'],
  [readFileTitle, { locations: [] }, 'Read File'],
  [multiEditTitle, { ...A, edits: [{}] }, 'a.ts'],
  [multiEditTitle, { ...A, edits: [{}, {}] }, 'a.ts (2 edits)'],
  [editCountStatus, { ...A, edits: [{}] }, 'a.ts (1 edit)'],
  [editCountStatus, { edits: [{}] }, null],
  [toolCallEditTitle, { toolCall: { content: [{ path: '/proj/a.ts' }], title: 'Mend' } }, 'a.ts'],
  [toolCallEditTitle, { toolCall: { title: '/proj/a.ts' }, path: '/proj/b.ts' }, '/proj/a.ts'],
  [toolCallEditTitle, { input: [{ path: '/proj/a.ts' }], path: '/proj/b.ts' }, 'a.ts'],
  [fetchDescription, { prompt: 'x'.repeat(51), url: 'https://a.example' }, `${'x'.repeat(50)}...`],
  [fetchDescription, { url: 'https://a.example/b' }, 'a.example'],
  [fetchDescription, { url: 'a.example' }, 'Fetch URL'],
  [planDescription, { explanation: ' ', todos: [{}] }, 'Todo List(count: 1)'],
  [runsTitle, { op: 'restart' }, 'Run: restart'],
  [runsTitle, {}, 'Background Runs'],
  [computerUseTitle, { action: 'double_click' }, 'Double Click'],
  [computerUseTitle, { action: 'constructor' }, 'constructor'],
  [computerUseSubtitle, { action: 'click', coordinate: [3, 4] }, '(3, 4)'],
  [computerUseSubtitle, { action: 'click', coordinate: [3, 4, 5] }, null],
  [phoneUseTitle, { action: 'open', package: 'maps' }, '打开应用 · maps'],
  [phoneUseTitle, { action: 'open' }, '手机后台操作'],
  [phoneUseSubtitle, { action: 'swipe', x: 0, y: 1, end_x: 2, end_y: 3 }, '(0, 1) -> (2, 3)'],
  [browserCommandTitle, { command: 'js' }, 'Run JS'],
  [browserCommandSubtitle, { args: { url: 'https://in.example' }, url: 'https://out.example' }, 'in.example'],
  [browserCommandSubtitle, { url: 'x'.repeat(60) }, `${'x'.repeat(48)}...`],
  [browserCommandSubtitle, { args: { text: '' }, text: 'beds', backendNodeId: 7 }, 'Node #7'],
])('%o of %o', (rule, input, expected) => {
  expect(rule(contextOf(input))).toBe(expected);
});

test.each([
  [{ prompt: 'Water', cron: '0 9 * * *' }, 'Water'],
  [{ cron: ' ', schedule_at: ' ', schedule_in_seconds: 0 }, 'In 0s'],
  [{ schedule_cron: ' 0 9 * * * ' }, '0 9 * * *'],
  [{ schedule_every_seconds: 60, name: 'Watering' }, 'Every 60s'],
  [undefined, null],
])('a schedule of %o reads %s', (input, expected) => {
  expect(scheduleSubtitle({ input })).toBe(expected);
});

test('a subtitle is one line of limited length', () => {
  expect(truncateForSubtitle(' \n ')).toBeNull();
  expect(truncateForSubtitle(' a \n b ')).toBe('a b');
  expect(truncateForSubtitle('x'.repeat(60))).toBe('x'.repeat(60));
  expect(truncateForSubtitle('x'.repeat(61))).toBe(`${'x'.repeat(60)}...`);
});
