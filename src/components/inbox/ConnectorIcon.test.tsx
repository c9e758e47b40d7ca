// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { ConnectorIcon } from './ConnectorIcon';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

test('the glyph shows until the image has loaded, or if it fails; a new URL is tried again', () => {
  const element = document.createElement('div');
  const root = createRoot(element);
  const draw = (iconUrl: string) =>
    act(() => root.render(<ConnectorIcon iconUrl={iconUrl} color="#0EA5E9" testID="icon" />));
  const shown = () => [element.querySelector('img')?.getAttribute('src'), !!element.querySelector('svg')];
  const emit = (event: string) =>
    act(() => void element.querySelector('img')?.dispatchEvent(new Event(event)));
  draw(' https://icons.example/a.png ');
  expect(shown()).toEqual(['https://icons.example/a.png', true]);
  emit('error');
  expect(shown()).toEqual([undefined, true]);
  draw('https://icons.example/b.png');
  emit('load');
  expect(shown()).toEqual(['https://icons.example/b.png', false]);
  draw('file:///icon.png');
  expect(shown()).toEqual([undefined, true]);
  act(() => root.unmount());
});
