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

test('details close once, by hand or because their item is gone', () => {
  const details = drawHook(draw);
  act(() => details.now()());
  details.draw(() => draw(true));
  expect(close).toHaveBeenCalledOnce();
});

test("a deletion that ends after the user has left the details doesn't go back again", () => {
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
