// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { ListCount } from './listRoom';
import { TabStrip } from './TabStrip';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

test('the arrow keys only select tabs that are on screen', () => {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  const onSelect = vi.fn();
  act(() =>
    root.render(
      <ListCount value={4000}>
        <TabStrip labels={[...'abcdefgh']} selected={0} onSelect={onSelect} />
      </ListCount>,
    ),
  );
  const tabs = [...container.querySelectorAll('[role=tab]')];
  const key = new KeyboardEvent('keydown', { key: 'ArrowLeft', bubbles: true });
  act(() => void tabs[0]?.dispatchEvent(key));
  expect(onSelect).toHaveBeenCalledWith(tabs.length - 1);
  expect(document.activeElement).toBe(tabs.at(-1));
  act(() => root.unmount());
});
