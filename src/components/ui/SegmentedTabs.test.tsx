// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { SegmentedTabs } from './SegmentedTabs';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const ITEMS = [
  { key: 'open', label: 'Open', count: 0 },
  { key: 'done', label: 'Done' },
  { key: 'all', label: 'All' },
];

test('the arrow keys wrap around the tabs, and every press is reported, even on the active tab', () => {
  const onChange = vi.fn();
  function Tabs() {
    const [active, setActive] = useState('open');
    const change = (key: string) => {
      onChange(key);
      setActive(key);
    };
    return <SegmentedTabs items={ITEMS} active={active} onChange={change} testIdPrefix="tab" />;
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() => root.render(<Tabs />));
  const tabs = [...document.querySelectorAll<HTMLElement>('[role=tab]')];
  expect(tabs.map((tab) => tab.textContent)).toEqual(['Open (0)', 'Done', 'All']);

  act(() => tabs[0]?.focus());
  for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowRight', ' '])
    act(() => {
      document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    });
  expect(onChange.mock.calls.flat()).toEqual(['all', 'open', 'done', 'done']);
  expect(tabs.map((tab) => tab.tabIndex)).toEqual([-1, 0, -1]);
  act(() => tabs[1]?.click());
  expect(onChange).toHaveBeenCalledTimes(5);
  act(() => root.unmount());
});
