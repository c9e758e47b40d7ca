// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { useAnchorRect } from './useAnchorRect';

// Without this flag, React warns that the environment doesn't support `act`.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a popover renders again only if its anchor has moved', () => {
  let y = 500;
  const anchor = {
    current: {
      measureInWindow: (report: (x: number, y: number, width: number, height: number) => void) =>
        report(10, y, 80, 40),
    },
  };
  const drawn: (number | undefined)[] = [];
  function Popover({ place }: { place: string }) {
    drawn.push(useAnchorRect(anchor, place)?.y);
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Popover place="here" />));
  // The first render has no position yet. The effect then measures the anchor, which causes the
  // second.
  expect(drawn).toEqual([undefined, 500]);
  act(() => root.render(<Popover place="there" />));
  // The new `place` causes one render and a measurement, but the position is unchanged, so no
  // further render follows.
  expect(drawn).toEqual([undefined, 500, 500]);
  y = 200;
  act(() => root.render(<Popover place="here" />));
  // The render with the new `place` still shows the old 500, and the measurement after it brings
  // 200.
  expect(drawn).toEqual([undefined, 500, 500, 500, 200]);
  act(() => root.unmount());
});
