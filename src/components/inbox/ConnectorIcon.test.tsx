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

test('the glyph stands there until the image has come, or when it fails; a new address is tried again', () => {
  const element = document.createElement('div');
  const root = createRoot(element);
  const draw = (iconUrl: string) =>
    act(() => root.render(<ConnectorIcon iconUrl={iconUrl} color="#0EA5E9" testID="icon" />));
  const shown = () => [element.querySelector('img')?.getAttribute('src'), !!element.querySelector('svg')];
  const tell = (event: string) =>
    act(() => void element.querySelector('img')?.dispatchEvent(new Event(event)));
  draw(' https://icons.example/a.png ');
  expect(shown()).toEqual(['https://icons.example/a.png', true]);
  tell('error');
  expect(shown()).toEqual([undefined, true]);
  draw('https://icons.example/b.png');
  tell('load');
  expect(shown()).toEqual(['https://icons.example/b.png', false]);
  draw('file:///icon.png');
  expect(shown()).toEqual([undefined, true]);
  act(() => root.unmount());
});
