// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal/modalManager';
import { sessionSendToBackground } from '@/sync/ops/interactions';
import { userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage, ToolCall, ToolPermission } from '@/sync/transcript/reducer/reducerTypes';
import { ToolView } from './ToolView';
import { resetToolCardExpanded } from './toolCardDisclosure';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('expo-router', () => ({}));
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');
vi.mock('./views/SearchViews', () => ({
  GrepView: () => {
    throw new Error('odd input');
  },
}));

let root: Root;
beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')));
  resetToolCardExpanded();
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
});

async function draw(more: Partial<ToolCall>, { key = '', messages = [] as DisplayMessage[] } = {}) {
  const tool: ToolCall = {
    name: 'sow',
    state: 'completed',
    input: { bed: 'north' },
    createdAt: 0,
    startedAt: 0,
    completedAt: 1,
    description: null,
    callId: 'c',
    ...more,
  };
  await act(async () => root.render(<ToolView key={key} tool={tool} sessionId="a" messages={messages} />));
  await act(() => vi.dynamicImportSettled());
}

const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const header = () => find('[data-testid="tool-header"]');
const press = (element: HTMLElement | null) => act(async () => element?.click());
/** Null where there is nothing to open. */
const isOpen = () => header()?.getAttribute('aria-expanded') ?? null;
const mark = () => find('[role="img"]')?.getAttribute('aria-label') ?? null;
const answerCount = () => document.querySelectorAll('[data-testid^="permission-"]').length;

const permission = (status: ToolPermission['status']): ToolPermission => ({ id: 'c', status });
const CALLED_OFF = '<tool_use_error>Not now</tool_use_error>';

test.each<[string, Partial<ToolCall>, string | null, string | null, number]>([
  ['runs', { state: 'running' }, 'false', null, 0],
  ['waits for permission', { state: 'running', permission: permission('pending') }, 'false', null, 0],
  ['was allowed', { permission: permission('approved') }, 'false', null, 3],
  ['failed', { state: 'error', result: 'Frost' }, 'true', 'Failed', 0],
  [
    'was refused',
    { state: 'error', result: CALLED_OFF, permission: permission('denied') },
    'true',
    'Not approved',
    3,
  ],
  ['was called off', { state: 'error', result: CALLED_OFF }, null, 'Not approved', 0],
  ['is of a tool server', { name: 'mcp__beds__sow' }, null, null, 0],
  ['is of a sub-agent without steps', { name: 'Task' }, null, null, 0],
])('the card of a call that %s', async (_, call, open, shownMark, answers) => {
  await draw(call);
  expect([isOpen(), mark(), answerCount()]).toEqual([open, shownMark, answers]);
});

test.each<[string, Partial<ToolCall>, string]>([
  ['input and output', { result: { sown: 3 } }, 'sowInput{\n  "bed": "north"\n}Output{\n  "sown": 3\n}'],
  ['no output without one', { result: '' }, 'sowInput{\n  "bed": "north"\n}'],
  [
    'why no image was made',
    { name: 'generate_image', state: 'error', result: 'No credit' },
    'Generate ImageNo credit',
  ],
  ['the error alone', { state: 'error', result: { why: 'Frost' } }, 'sow{\n  "why": "Frost"\n}'],
  [
    'what a view that breaks would have shown',
    { name: 'grep', result: '3' },
    'Input{\n  "bed": "north"\n}Output3',
  ],
  ['that it has no details', { name: 'Bash', input: {}, step: null }, 'The details have not loaded yet'],
  ['a tool under a name that every object knows', { name: 'constructor', input: null }, 'constructor'],
])('an open card shows %s', async (_, call, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await draw(call);
  if (isOpen() === 'false') await press(header());
  expect(find('[data-testid="tool-view"]')?.textContent).toContain(text);
});

test('a call that fails opens by itself, unless the user chose otherwise', async () => {
  await draw({ state: 'running' });
  await draw({ state: 'error', result: 'Frost' });
  expect(isOpen()).toBe('true');
  await press(header());
  // As when the row comes back into the list.
  await draw({ state: 'error', result: 'Frost' }, { key: 'anew' });
  expect(isOpen()).toBe('false');
});

test('what is unfolded in a card stays when another row takes the card over, and folds when the card closes', async () => {
  const more = () => find('[data-testid="tool-view"] [aria-expanded]:not([data-testid])');
  const long = { result: 'x'.repeat(50_000) };
  await draw(long);
  await press(header());
  await press(more());
  await draw(long, { key: 'merged' });
  expect(more()?.textContent).toContain('10000');
  await press(header());
  await press(header());
  expect(more()?.textContent).toContain('30000');
});

test('a sub-agent with steps can be opened', async () => {
  await draw({ name: 'Task' }, { messages: [userText('m')] });
  expect(isOpen()).toBe('false');
});

test('a running command is moved to the background once, though a try that failed does not count', async () => {
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  const move = vi.mocked(sessionSendToBackground).mockRejectedValueOnce(new Error('Server unavailable'));
  await draw({ name: 'bash', state: 'running' });
  const button = find('[data-testid="tool-to-background"]');
  await act(async () => {
    button?.click();
    button?.click();
  });
  expect(move.mock.calls).toEqual([['a', 'c']]);
  expect(alert.mock.lastCall?.[1]).toBe('Server unavailable');
  await press(button);
  await press(button);
  expect(move.mock.calls).toHaveLength(2);
  expect(isOpen()).toBe('false');
});
