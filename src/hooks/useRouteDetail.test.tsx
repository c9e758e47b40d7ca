// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useCloseOnce } from './useRouteDetail';

const screen = vi.hoisted(() => ({ isFocused: true }));
vi.mock('expo-router', () => ({ useIsFocused: () => screen.isFocused }));

const close = vi.fn();
const draw = (isGone = false) => useCloseOnce({ id: 'mail', open: () => {}, close }, isGone);

beforeEach(() => {
  close.mockClear();
  screen.isFocused = true;
});

test('details close once, be it by hand or because what they show is gone', () => {
  const details = drawHook(draw);
  act(() => details.now()());
  details.draw(() => draw(true));
  expect(close).toHaveBeenCalledOnce();
});

test('whoever has left the details while something was deleted is not taken back once more', () => {
  const details = drawHook(draw);
  const closeLater = details.now();
  screen.isFocused = false;
  details.draw(() => draw(true));
  closeLater();
  expect(close).not.toHaveBeenCalled();

  screen.isFocused = true;
  details.draw(() => draw(true));
  expect(close).toHaveBeenCalledOnce();

  const others = drawHook(draw);
  others.unmount();
  others.now()();
  expect(close).toHaveBeenCalledOnce();
});
