// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ContentWidthOverride, useContentWidth } from './contentWidth';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

function resizeWindow(width: number) {
  Object.defineProperty(document.documentElement, 'clientWidth', { value: width, configurable: true });
  act(() => {
    window.dispatchEvent(new Event('resize'));
  });
}

test("a screen uses the width of its region, and that of the window only if the region's is unknown", () => {
  const drawn: string[] = [];
  function Screen({ name }: { name: string }) {
    const { width, density, gutter, isEstimate } = useContentWidth();
    drawn.push(`${name} ${width} ${density} ${gutter}${isEstimate ? ' estimate' : ''}`);
    return null;
  }
  resizeWindow(1024);
  const root = createRoot(document.createElement('div'));
  act(() =>
    root.render(
      <>
        <Screen name="free" />
        <ContentWidthOverride width={320}>
          <Screen name="fixed" />
        </ContentWidthOverride>
      </>,
    ),
  );
  resizeWindow(700);
  act(() => root.unmount());
  expect(drawn).toEqual([
    'free 1024 wide 24 estimate',
    'fixed 320 compact 12',
    'free 700 regular 16 estimate',
  ]);
});
