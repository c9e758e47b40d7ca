// @vitest-environment happy-dom
import { randomUUID } from 'node:crypto';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { sessionAllow } from '@/sync/ops/interactions';
import { toolCall } from '@/sync/transcript/items/displayMessages.fixture';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { AskUserQuestionView } from './AskUserQuestionView';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('@/sync/ops/interactions');

const questions = [
  { header: 'One', question: 'Which?', options: [{ label: 'A' }, { label: 'B', description: 'Best' }] },
  {
    header: 'Many',
    question: '__proto__',
    multiSelect: true,
    options: ['X', 'Y', 'Z'].map((label) => ({ label })),
  },
];

let requestId = '';
beforeEach(() => {
  requestId = randomUUID();
});

async function draw(more: Partial<ToolCall> = {}) {
  const { tool } = toolCall('c', {
    name: 'AskUserQuestion',
    state: 'running',
    input: { questions },
    permission: { id: requestId, status: 'pending' },
    ...more,
  });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    act(() => root.unmount());
    document.body.replaceChildren();
  });
  await act(async () => root.render(<AskUserQuestionView tool={tool} messages={[]} sessionId="a" />));
  return root;
}

const submit = () => document.querySelector<HTMLElement>('[data-testid="question-submit"]');
const canSubmit = () => !!submit() && submit()?.getAttribute('aria-disabled') !== 'true';
const options = () => [...document.querySelectorAll<HTMLElement>('[data-testid="question-option"]')];
const chosen = () =>
  options()
    .filter((option) => option.getAttribute('aria-checked') === 'true')
    .map((option) => option.textContent);
const choose = (label: string) =>
  act(async () =>
    options()
      .find((option) => option.textContent.startsWith(label))
      ?.click(),
  );

test('the choices are sent once, and an answer that did not arrive can be sent again', async () => {
  let fail = (_: Error) => {};
  const send = vi
    .mocked(sessionAllow)
    .mockReturnValueOnce(
      new Promise((_, reject) => {
        fail = reject;
      }),
    )
    .mockResolvedValue();
  await draw();
  for (const label of ['A', 'B', 'Z', 'Y', 'X', 'Y']) await choose(label);
  await act(async () => {
    submit()?.click();
    submit()?.click();
  });
  const answers = Object.fromEntries([
    ['Which?', 'B'],
    ['__proto__', ['Z', 'X']],
  ]);
  const sent = ['a', requestId, undefined, undefined, 'approved', { questions, answers }];
  expect(send.mock.calls).toEqual([sent]);

  await act(async () => fail(new Error('Server unavailable')));
  expect(chosen()).toEqual(['BBest', 'X', 'Z']);
  expect(document.body.textContent).toContain('unclear whether your answer arrived');
  await act(async () => submit()?.click());
  expect(send.mock.calls).toEqual([sent, sent]);
  expect(document.body.textContent).toBe('One: BMany: Z, X');

  // The device's own history may end before the answer.
  document.body.replaceChildren();
  await draw({ permission: undefined, callId: requestId });
  expect(document.body.textContent).toBe('One: BMany: Z, X');
});

test('choices that were not sent outlive the form, and are no answer if the user answers elsewhere', async () => {
  const root = await draw();
  await choose('B');
  act(() => root.unmount());
  await draw();
  expect(chosen()).toEqual(['BBest']);
  document.body.replaceChildren();
  await draw({ state: 'completed', result: { answers: { 'Which?': 'A' } } });
  expect(document.body.textContent).toBe('One: AMany: -');
});

test('every question needs a choice', async () => {
  await draw();
  await choose('A');
  await choose('X');
  expect(canSubmit()).toBe(true);
  await choose('X');
  expect(canSubmit()).toBe(false);
});

test.each<[string, Partial<ToolCall>, string, boolean]>([
  [
    'without a request to answer',
    { permission: undefined },
    'OneWhich?ABBestMany__proto__XYZSubmit Answer',
    false,
  ],
  ['that failed', { state: 'error' }, 'OneWhich?ABBestMany__proto__XYZ', false],
  ['of whose answers nothing is known', { state: 'completed' }, 'One: -Many: -', false],
  [
    'that was answered elsewhere',
    { state: 'completed', result: { answers: { 'Which?': 'B', Other: 'C' } } },
    'One: BMany: -',
    false,
  ],
  ['that asks nothing', { input: { questions: 'Which?' } }, '', false],
])('a call %s', async (_, more, text, submittable) => {
  await draw(more);
  for (const label of ['A', 'X']) await choose(label);
  expect(document.body.textContent).toBe(text);
  expect(canSubmit()).toBe(submittable);
});
