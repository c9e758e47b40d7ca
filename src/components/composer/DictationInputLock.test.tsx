// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { DictationInputLock, type DictationInputLockProps } from './DictationInputLock';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const FRAME_MS = 20;

function drawLock() {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] });
  const host = document.body.appendChild(document.createElement('div'));
  const root = createRoot(host);
  const field = { focus: vi.fn(), blur: vi.fn() };
  let settle = (_failure?: Error) => {};
  const onStop = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        settle = (failure) => (failure ? reject(failure) : resolve());
      }),
  );
  let props: Omit<DictationInputLockProps, 'children'> = {
    busy: true,
    recording: true,
    active: true,
    sessionId: 'a',
    inputRef: { current: field },
    onStop,
  };
  const draw = async (change: Partial<typeof props> = {}) => {
    props = { ...props, ...change };
    await act(async () =>
      root.render(
        <DictationInputLock {...props}>{(editable) => <input disabled={!editable} />}</DictationInputLock>,
      ),
    );
  };
  const cover = () => host.querySelector<HTMLElement>('[data-testid="dictation-lock"]');
  onTestFinished(async () => {
    await act(async () => root.unmount());
    host.remove();
    vi.useRealTimers();
  });
  return {
    field,
    onStop,
    draw,
    cover,
    tap: () => act(async () => cover()?.click()),
    settle: (settled: 'ends' | 'fails') =>
      act(async () => settle(settled === 'fails' ? new Error('no') : undefined)),
    isEditable: () => !host.querySelector('input')?.disabled,
    nextFrame: () => act(async () => vi.advanceTimersByTime(FRAME_MS)),
  };
}

test.each(['ends', 'fails'] as const)(
  'a tap stops the recording once, and the field is back when the stop %s',
  async (settled) => {
    const lock = drawLock();
    await lock.draw();
    expect(lock.field.blur).toHaveBeenCalled();
    await lock.tap();
    await lock.tap();
    expect(lock.onStop).toHaveBeenCalledOnce();

    await lock.draw({ busy: false, recording: false });
    await lock.nextFrame();
    expect([lock.isEditable(), lock.field.focus.mock.calls.length]).toEqual([false, 0]);

    await lock.settle(settled);
    await lock.nextFrame();
    expect([lock.isEditable(), lock.field.focus.mock.calls.length]).toEqual([true, 1]);
    expect(lock.cover()).toBeNull();
  },
);

test.each([{ sessionId: 'b' }, { active: false }])(
  'who leaves during the stop (%o) finds no keyboard opened',
  async (left) => {
    const lock = drawLock();
    await lock.draw();
    await lock.tap();
    await lock.draw({ ...left, busy: false, recording: false });
    expect(lock.isEditable()).toBe(true);
    await lock.settle('ends');
    await lock.draw({ active: true });
    await lock.nextFrame();
    expect(lock.field.focus).not.toHaveBeenCalled();
  },
);

test.each([{ recording: false }, { active: false }])('a tap does nothing while %o', async (state) => {
  const lock = drawLock();
  await lock.draw(state);
  await lock.tap();
  expect(lock.onStop).not.toHaveBeenCalled();
});
