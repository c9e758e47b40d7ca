// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal';
import { writeClipboardText } from '@/platform/writeClipboardText';
import type { InlineUiActions } from '../inlineUiActions';
import { Badge } from '../pieces/Displays';
import { TextIsFinal } from '../textIsFinal';
import { InlineUiBlock } from './InlineUiBlock';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/platform/writeClipboardText', () => ({ writeClipboardText: vi.fn(async () => true) }));
vi.mock('../pieces/Displays', async (load) => {
  const real = await load<typeof import('../pieces/Displays')>();
  return { ...real, Badge: vi.fn(real.Badge) };
});

let root: ReturnType<typeof createRoot>;
beforeEach(() => {
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 700, 400));
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  vi.useRealTimers();
  act(() => root.unmount());
  document.body.replaceChildren();
});

const actions = { author: 'agent' as const, onSend: vi.fn(), onOpenUrl: vi.fn() };
const draw = (
  source: string,
  { incomplete = false, given = actions as Partial<InlineUiActions>, key = '' } = {},
) =>
  act(async () =>
    root.render(
      <TextIsFinal value={!incomplete}>
        <InlineUiBlock
          key={key}
          source={source}
          incomplete={incomplete}
          actions={{ onOpenUrl: actions.onOpenUrl, ...given }}
        />
      </TextIsFinal>,
    ),
  );
const show = (body: unknown[], state = {}) => draw(JSON.stringify({ state, body }));
const shown = () => document.body.textContent;
/** Repeated nodes and long lists are drawn in pieces. */
const drawAll = () => {
  while (vi.getTimerCount() > 0) act(() => void vi.runOnlyPendingTimers());
};
const labelOf = (element: HTMLElement) => element.getAttribute('aria-label') ?? element.textContent;
const button = (label: string) =>
  [...document.querySelectorAll<HTMLElement>('[role], button')].find(
    (element) => labelOf(element) === label && element.tabIndex >= 0,
  ) ?? expect.fail(`no button ${label}`);
const press = (label: string) => act(async () => button(label).click());

test("a panel appears once it is complete, and keeps the user's values when it changes", async () => {
  const stepper = { type: 'stepper', bind: 'n', label: 'N', min: 1 };
  const pick = { type: 'row', children: [{ type: 'button', label: 'Pick', set: { seat: "'A1'" } }] };
  const source = JSON.stringify([stepper, pick, '{n} of them: {seat}.']);
  await draw(source, { incomplete: true });
  expect(shown()).toBe('');
  await draw(source);
  await press('increase');
  expect(shown()).toContain('2 of them: .');
  await press('Pick');
  await draw(JSON.stringify([stepper, pick, 'now {n}, {seat}']));
  expect(shown()).toContain('now 2, A1');
});

test.each([
  ['with a key', { bind: 'n' }],
  ['without one', { each: 'rows' }],
])('a panel restores the value of a control %s, but only in its own message', async (_, fields) => {
  const source = JSON.stringify({ state: { rows: [0] }, body: [{ type: 'stepper', ...fields }] });
  const drawIn = (messageId?: string) =>
    draw(source, { key: messageId ?? 'streamed', given: { ...actions, sessionId: 's', messageId } });
  await drawIn();
  await press('increase');
  expect(shown()).toBe('1');
  await drawIn('m1');
  expect(shown()).toBe('1');
  await press('increase');
  await drawIn('m2');
  expect(shown()).toBe('0');
  await drawIn('m1');
  expect(shown()).toBe('2');
});

test('an invalid panel shows its error, and its source when pressed', async () => {
  await draw('[oops');
  expect(shown()).toMatch(/^界面无法显示：invalid JSON: /);
  await act(async () => document.querySelector<HTMLElement>('[aria-expanded]')?.click());
  expect(shown()).toMatch(/\[oops$/);
});

test('tables show their first 500 rows, however many there are', async () => {
  vi.useFakeTimers();
  const rows = Array.from({ length: 600 }, (_, index) => [index]);
  const table = { type: 'table', columns: ['n'], rows: '{rows}' };
  await show(Array(5).fill(table), { rows });
  drawAll();
  expect(document.querySelectorAll('[role=row]')).toHaveLength(5 * (1 + 500));
}, 20_000);

test('expressions repeat and omit nodes', async () => {
  vi.useFakeTimers();
  const items = Array.from({ length: 300 }, (_, index) => ({ name: `n${index}` }));
  await show(
    [{ type: 'badge', each: 'items', as: 'one', if: 'index >= 198', label: '{one.name}/{index};' }],
    { items },
  );
  drawAll();
  expect(shown()).toBe('n198/198;n199/199;');
  await show([{ type: 'text', if: 'missing', value: 'a' }, { type: 'text', each: '5', value: 'b' }, 'c']);
  expect(shown()).toBe('c');
  const nested = { type: 'column', each: 'items', children: [{ type: 'badge', each: 'items', label: 'x' }] };
  await show([nested], { items: items.slice(0, 33) });
  drawAll();
  expect(shown()).toHaveLength(33 * 33);
}, 20_000);

test('a changed value renders only the nodes that read it', async () => {
  await show(
    [
      { type: 'stepper', bind: 'n', max: 2 },
      { type: 'badge', label: 'n is {n}' },
      { type: 'badge', label: 'm is {m}' },
      { type: 'row', children: [{ type: 'badge', label: 'still' }] },
    ],
    { m: 1 },
  );
  vi.mocked(Badge).mockClear();
  await press('increase');
  expect(vi.mocked(Badge).mock.calls.map(([{ label }]) => label)).toEqual(['n is 1']);
  await press('increase');
  expect(() => button('increase')).toThrow();
});

test('a table updates when a value changes that its cells name', async () => {
  const rows = [1, 2].map((a) => ({ a, b: '{n * row.a}' }));
  const table = { type: 'table', columns: ['a', 'b'], rows: '{rows}' };
  await show([{ type: 'stepper', bind: 'n' }, table], { n: 1, rows });
  const cells = () => [...document.querySelectorAll('[role=cell]')].map(({ textContent }) => textContent);
  expect(cells()).toEqual(['1', '1', '2', '2']);
  await press('increase');
  expect(cells()).toEqual(['1', '2', '2', '4']);
});

test('the buttons of a panel send, set, copy and open', async () => {
  await show(
    [
      { type: 'button', label: 'Go', message: ' {n} please ' },
      { type: 'button', label: 'Blank', message: ' ' },
      {
        type: 'button',
        label: 'More',
        set: { n: 'n + 1', old: 'n', word: 'roast beef', list: [1] },
        url: 'https://a',
      },
      { type: 'button', label: 'Web', url: 'https://a.example' },
      { type: 'button', label: 'Script', action: 'open_url', url: 'javascript:alert(1)' },
      { type: 'button', label: 'Copy', action: 'copy', text: '{n}' },
      '{old}, {word}, {list}',
    ],
    { n: 1, old: 0, word: '', list: [] },
  );
  for (const label of ['More', 'More', 'Go', 'Blank', 'Web', 'Script', 'Copy']) await press(label);
  expect(shown()).toContain('2, roast beef, 1');
  expect(actions.onSend.mock.calls).toEqual([['3 please']]);
  expect(actions.onOpenUrl.mock.calls).toEqual([['https://a.example']]);
  expect(writeClipboardText).toHaveBeenCalledWith('3');
  expect(shown()).toContain('✓');
});

test("a failed copy isn't reported as successful", async () => {
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  vi.mocked(writeClipboardText).mockResolvedValueOnce(false);
  await show([{ type: 'button', label: 'Copy', action: 'copy' }]);
  await press('Copy');
  expect(shown()).toBe('Copy');
  expect(alert).toHaveBeenCalledOnce();
});

test('when no answer can be sent, only the buttons that send are disabled', async () => {
  const body = [
    { type: 'button', label: 'Send' },
    { type: 'button', label: 'Set', set: {} },
  ];
  await draw(JSON.stringify(body), { given: { onSend: undefined } });
  const disabled = [...document.querySelectorAll('[role=button], button')].map(
    (element) => element.getAttribute('aria-disabled') === 'true',
  );
  expect(disabled).toEqual([true, false]);
});

test('only pictures from https addresses are loaded', async () => {
  const image = (src: string) => ({ type: 'image', src });
  await show([image('http://a/1.png'), image('data:image/png;base64,AA'), image('HTTPS://a/{n}.png')], {
    n: 7,
  });
  const sources = [...document.querySelectorAll('img')].map(({ src }) => src);
  expect(sources.map((src) => src.toLowerCase())).toEqual(['https://a/7.png']);
});

test('what the user types leaves through no address of a picture before a press', async () => {
  const image = { type: 'image', src: 'https://pictures.example/{n}.png' };
  const sources = () => [...document.querySelectorAll('img')].map(({ src }) => src);
  await show([{ type: 'stepper', bind: 'n' }, image]);
  await press('increase');
  expect(sources()).toEqual(['https://pictures.example/1.png']);

  await show([{ type: 'input', bind: 'n' }, image]);
  await act(async () => {
    const input = document.querySelector('input') ?? expect.fail('no field');
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, 'my plan');
    input.dispatchEvent(new Event('input', { bubbles: true }));
  });
  expect(sources()).toEqual([]);
  await press('Load the image from pictures.example');
  expect(sources()).toEqual(['https://pictures.example/my%20plan.png']);
});
