// @vitest-environment happy-dom
import { act } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { drawHook } from '@/utils/drawHook.fixture';
import { chooseRuntimeTheme } from './styleRuntime';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
});

test('a component that first reads the theme after a change gets the current one', () => {
  chooseRuntimeTheme('light');
  let isShown = false;
  const useIsDark = () => {
    const { theme } = useUnistyles();
    return isShown && theme.dark;
  };
  const { draw, now } = drawHook(useIsDark);
  act(() => chooseRuntimeTheme('dark'));
  isShown = true;
  draw(useIsDark);
  expect(now()).toBe(true);
});
