import { afterEach, expect, test, vi } from 'vitest';
import { makeWaves, startRedrawing, wavePath } from './waves';

afterEach(() => vi.unstubAllGlobals());

test('a path has a point every four units, up to the last that fits', () => {
  const [top] = makeWaves(false, () => 0).map((wave) => wavePath(wave, 11, 1000, 0));
  expect(top).toBe('M0 150.0 L4 159.4 L8 146.2');
});

test.each([60, 75, 144])('a display with %i frames a second is redrawn thirty times a second', (rate) => {
  let waiting: FrameRequestCallback | null = null;
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    waiting = callback;
  });
  vi.stubGlobal('cancelAnimationFrame', () => {
    waiting = null;
  });
  const showFrame = (nowMs: number) => waiting?.(nowMs);
  const redraw = vi.fn();
  const stop = startRedrawing(redraw);
  for (let frame = 0; frame < 10 * rate; frame++) showFrame((frame * 1000) / rate);
  stop();
  showFrame(20_000);
  expect(redraw).toHaveBeenCalledTimes(300);
});
