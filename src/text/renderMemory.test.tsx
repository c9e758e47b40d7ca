// @vitest-environment happy-dom
import { act, memo } from 'react';
import { createRoot } from 'react-dom/client';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { LanguageProvider, setCurrentLanguage } from '.';
import { formatTimeOrDay } from './formatMoment';
import { c } from './renderMemory';

beforeAll(() => vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));
afterAll(() => vi.unstubAllGlobals());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/** Draws the compiler's output for `<b id={id}>{read()}</b>`, in short. */
function drawText(read: () => string) {
  const Title = memo(function Title({ id }: { id: string }) {
    const slots = c(1);
    if (slots[0] === Symbol.for('react.memo_cache_sentinel')) slots[0] = read();
    return <b id={id}>{String(slots[0])}</b>;
  });
  const place = document.createElement('div');
  const root = createRoot(place);
  const render = (id: string) => {
    act(() =>
      root.render(
        <LanguageProvider>
          <Title id={id} />
        </LanguageProvider>,
      ),
    );
    return place.textContent;
  };
  return { place, render, unmount: () => act(() => root.unmount()) };
}

test('a compiled component keeps its text until the language changes, and then renders by itself', async () => {
  let text = 'Settings';
  const { place, render, unmount } = drawText(() => text);
  expect(render('first')).toBe('Settings');
  text = 'Réglages';
  expect(render('second')).toBe('Settings');
  await act(async () => setCurrentLanguage('fr'));
  expect(place.textContent).toBe('Réglages');
  text = 'Einstellungen';
  expect(render('third')).toBe('Réglages');
  unmount();
});

test('a time on screen follows the device into another time zone, and becomes a date after midnight', async () => {
  await act(async () => setCurrentLanguage('en'));
  vi.stubEnv('TZ', 'UTC');
  vi.useFakeTimers({ now: Date.UTC(2026, 4, 4, 12) });
  const { place, render, unmount } = drawText(() => formatTimeOrDay(Date.UTC(2026, 4, 4, 9)));
  const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
  expect(render('time')).toBe('09:00');
  vi.stubEnv('TZ', 'Asia/Kolkata');
  pass(60_000);
  expect(place.textContent).toBe('14:30');
  pass(7 * 60 * 60_000);
  expect(place.textContent).toBe('May 4');
  unmount();
});
