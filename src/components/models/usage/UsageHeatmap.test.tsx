// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import * as rules from '@/sync/models/usageHeatmap';
import { UsageHeatmap } from './UsageHeatmap';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/sync/models/usageHeatmap', { spy: true });

test('hovering describes the cell, and renders no cell again', () => {
  const today = rules.localDateKey(new Date());
  const days = [{ date: today, totalTokens: 1500 }];
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() => root.render(<UsageHeatmap days={days} />));
  const cells = [...document.querySelectorAll<HTMLElement>('[data-testid^=usage-day-]')];
  const moveTo = (element: Element | null) =>
    act(() => {
      element?.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }));
    });
  const text = () => document.querySelector('[data-testid=usage-token-heatmap]')?.textContent;
  const drawn = vi.mocked(rules.heatOpacity).mock.calls.length;
  expect(drawn).toBe(371);

  for (const cell of cells.slice(100, 150)) moveTo(cell);
  expect(text()).toContain(': 0 tokens used');
  moveTo(document.querySelector(`[data-testid=usage-day-${today}]`));
  expect(text()).toContain(': 1.5K tokens used');
  expect(rules.heatOpacity).toHaveBeenCalledTimes(drawn);

  const mode = (name: string) =>
    act(() => document.querySelector<HTMLElement>(`[data-testid=usage-activity-${name}]`)?.click());
  mode('weekly');
  moveTo(cells.at(-1) ?? null);
  expect(text()).toMatch(/Week of .+–.+: 1\.5K tokens used/);
  mode('cumulative');
  moveTo(cells[0] ?? null);
  expect(text()).toMatch(/Until \w+ \d+(, \d+)?: 0 tokens used/);
  act(() => root.unmount());
});
