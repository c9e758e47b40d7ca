import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { layoutInput } from './layoutInput.fixture';
import { layoutWriter, registerOverlay, useWindowLayoutStore } from './windowLayoutStore';

const state = () => useWindowLayoutStore.getState();
const notified = vi.fn();
let stop: () => void;

beforeEach(() => {
  layoutWriter.reset();
  notified.mockClear();
  stop = useWindowLayoutStore.subscribe(notified);
});
afterEach(() => stop());

test('an equal input returns the current layout and notifies nobody', () => {
  const layout = layoutWriter.apply(layoutInput());
  expect(layoutWriter.apply(layoutInput())).toBe(layout);
  expect([state().seq, notified.mock.calls.length]).toEqual([1, 1]);
  expect(layoutWriter.apply(layoutInput({ width: 1441 })).shell.width).toBe(1441);
  expect([state().seq, notified.mock.calls.length]).toEqual([2, 2]);
});

test('the browser pane is frozen until the last window overlay has gone', () => {
  layoutWriter.apply(layoutInput({ pane: { open: true } }));
  const modes: string[] = [];
  const note = () => modes.push(`${state().layout.nativePane.mode} ${state().seq}`);
  const removePopover = registerOverlay('popover');
  note();
  const [removeFirst, removeSecond] = [registerOverlay('modal'), registerOverlay('sheet')];
  note();
  removeFirst();
  removeFirst();
  note();
  removeSecond();
  removePopover();
  note();
  expect(modes).toEqual(['live 2', 'frozen 4', 'frozen 5', 'live 7']);
});

test('an overlay that was registered before a reset removes nothing after it', () => {
  const remove = registerOverlay('modal');
  layoutWriter.reset();
  registerOverlay('modal');
  remove();
  expect([state().overlays.length, state().seq]).toEqual([1, 1]);
});

test('the sequence number never decreases', () => {
  layoutWriter.raiseSeq(7);
  layoutWriter.raiseSeq(3);
  expect([state().seq, notified.mock.calls.length]).toEqual([7, 1]);
});
