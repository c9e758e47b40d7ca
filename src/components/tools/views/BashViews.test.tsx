// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { sessionRespondToElicitation } from '@/sync/ops/interactions';
import { toolCall } from '@/sync/transcript/items/displayMessages.fixture';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { BashView, BashViewFull } from './BashViews';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/sync/ops/interactions');

const root = createRoot(document.body.appendChild(document.createElement('div')));
afterEach(() => act(() => root.render(null)));

const draw = (input: Record<string, unknown>, more: Partial<ToolCall> = {}) => {
  const { tool } = toolCall('m', { name: 'Bash', state: 'running', callId: 'call', input, ...more });
  return act(() => root.render(<BashView tool={tool} messages={[]} sessionId="s" />));
};
const asking = (terminalInteraction: unknown) => draw({ command: 'setup', terminalInteraction });
const field = () => document.querySelector<HTMLInputElement>('[data-testid=stdin-input]');
const send = () => act(() => document.querySelector<HTMLElement>('[data-testid=stdin-send]')?.click());

function type(text: string) {
  act(() => {
    const input = field() ?? expect.fail('nothing to type into');
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text);
    input.dispatchEvent(new Event('input', { bubbles: true }));
  });
}

test("an answer goes to its question once, and leaves the next question's text alone when it ends late", async () => {
  const answers = manualCalls<unknown[], void>();
  vi.mocked(sessionRespondToElicitation).mockImplementation(answers.call);
  asking({ prompt: 'Name?', requestId: 'r1' });
  type('Ada');
  // It may be a password.
  expect(JSON.stringify({ ...localStorage })).not.toContain('Ada');
  act(() => {
    const button = document.querySelector<HTMLElement>('[data-testid=stdin-send]');
    button?.click();
    button?.click();
  });
  expect(answers.calls.map(({ args }) => args)).toEqual([
    ['s', 'r1', { action: 'accept', content: { text: 'Ada' } }],
  ]);
  expect(field()?.readOnly).toBe(true);

  asking('Age?');
  expect([field()?.value, field()?.readOnly]).toEqual(['', false]);
  type('36');
  await answers.answer(0, undefined);
  expect(field()?.value).toBe('36');

  send();
  expect(answers.calls[1]?.args[1]).toBe('call');
  await answers.fail(1, new Error('offline'));
  expect(field()?.value).toBe('36');
  expect(document.body.textContent).toContain('Not submitted: offline');
  send();
  await answers.answer(2, undefined);
  expect(field()?.value).toBe('');
});

test.each([
  [{ input: { stdout: ' \n' } }, ''],
  [{ input: { stdout: 'a\n' } }, 'Show output (2 lines)'],
  [{ state: 'completed', result: { stdout: '', stderr: '' } }, 'No output was produced'],
  [{ state: 'error', result: 'gone', input: { stderr: 'x' } }, 'Show output (2 lines)'],
] as const)('under the command of %j stands “%s”', (call, line) => {
  draw({}, call);
  expect(document.querySelector('[data-testid=command-view]')?.textContent).toBe(`$${line}`);
});

test('a command that comes as a list reads as the line that is run', () => {
  draw({ command: ['bash', '-lc', 'git status'] });
  expect(document.querySelector('[data-testid=command-view]')?.textContent).toBe('$git status');
});

test.each([
  [
    'a failed command shows its error in whatever form it came',
    { state: 'error', result: { stderr: 'gone', exitCode: 3 } },
    '$Show output (4 lines)',
  ],
  ['a running command says nothing of its output', { state: 'running' }, '$'],
] as const)('on a screen of its own, %s', (_, call, text) => {
  const { tool } = toolCall('m', { name: 'Bash', ...call });
  act(() => root.render(<BashViewFull tool={tool} messages={[]} />));
  expect(document.querySelector('[data-testid=command-view]')?.textContent).toBe(text);
});
