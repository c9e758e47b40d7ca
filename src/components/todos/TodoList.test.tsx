// @vitest-environment happy-dom
import { act, Profiler } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { TodoList } from './TodoList';
import { HOLD_MS } from './todoSlots';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('expo-router', () => ({ router: { push: vi.fn() } }));

const todos = [...'abcde'].map((id) => ({ id, title: id, done: false }));
const onReorder = vi.fn();
const onRender = vi.fn();
const onClick = vi.fn();
let root: ReturnType<typeof createRoot>;

beforeEach(() => {
  vi.useFakeTimers();
  // This DOM rejects cancelled animations, so the test runs with reduced motion.
  vi.spyOn(window, 'matchMedia').mockReturnValue({ ...matchMedia('all'), matches: true });
  vi.clearAllMocks();
  root = createRoot(document.body.appendChild(document.createElement('div')));
  document.addEventListener('click', onClick);
  draw(todos);
  onRender.mockClear();
});
afterEach(() => {
  act(() => root.unmount());
  document.removeEventListener('click', onClick);
  document.body.replaceChildren();
  vi.useRealTimers();
});

function draw(shown: typeof todos) {
  act(() =>
    root.render(
      <Profiler id="list" onRender={onRender}>
        <TodoList todos={shown} onReorderTodo={onReorder} />
      </Profiler>,
    ),
  );
}

const rowOf = (id: string) => {
  const row = [...document.querySelectorAll<HTMLElement>('[data-testid="todo-row"]')].find(
    ({ textContent }) => textContent === id,
  );
  if (!row) throw new Error(`No row ${id}`);
  return row;
};
/** Returns the ids of the rows from top to bottom. */
const order = () =>
  [...'abcde']
    .map((id) => ({ id, top: Number(/ (-?\d+)px/.exec(rowOf(id).style.translate)?.[1]) }))
    .sort((a, b) => a.top - b.top)
    .map(({ id }) => id)
    .join('');

function point(type: string, target: EventTarget, y = 0) {
  const init = { bubbles: true, cancelable: true, isPrimary: true, pointerId: 1, button: 0, clientY: y };
  target.dispatchEvent(new PointerEvent(type, init));
}

/** Holds a row, drags it to these positions and releases it. */
function drag(id: string, places: number[], { holdMs = HOLD_MS, end = 'pointerup' } = {}) {
  point('pointerdown', rowOf(id));
  vi.advanceTimersByTime(holdMs);
  for (const y of places) point('pointermove', window, y);
  point(end, window, places.at(-1));
  rowOf(id).click();
  vi.runAllTimers();
}

test('a row is dragged without a render, reports its new slot once, and does not open', () => {
  drag('c', [-40, -90, -140]);
  expect(onReorder.mock.calls).toEqual([['c', 0]]);
  expect(order()).toBe('cabde');
  expect(onRender).not.toHaveBeenCalled();
  expect(onClick).not.toHaveBeenCalled();
  rowOf('c').click();
  expect(onClick).toHaveBeenCalledOnce();
});

test.each([
  ['a pointer that moves at once drags nothing', 'abcde', () => drag('c', [-140], { holdMs: 100 })],
  ['less than half a row changes nothing', 'abcde', () => drag('c', [33, -33])],
  ['a row that comes back has not moved', 'abcde', () => drag('c', [136, 0])],
  ['a jump behind the end changes nothing', 'abcde', () => drag('c', [400])],
  ['a drag that the system takes over is undone', 'abcde', () => drag('c', [136], { end: 'pointercancel' })],
])('%s', (_, expected, act) => {
  act();
  expect(order()).toBe(expected);
  expect(onReorder).not.toHaveBeenCalled();
});

test('a row that another device deletes while it is dragged leaves the others in order', () => {
  point('pointerdown', rowOf('c'));
  vi.advanceTimersByTime(HOLD_MS);
  point('pointermove', window, 70);
  const left = todos.filter(({ id }) => id !== 'c');
  draw(left);
  point('pointerup', window, 70);
  expect(onReorder).not.toHaveBeenCalled();
  expect(rowOf('d').style.translate).toBe('0 136px');
});
