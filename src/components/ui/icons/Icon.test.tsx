// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Icon } from './Icon';
import { loadIconShapes } from './iconShapes';
import { namedIcon } from './isIconName';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('an icon that has not loaded keeps its space, and appears once it has', async () => {
  // Another test may have loaded the shapes.
  vi.resetModules();
  // Imported together after the reset, both modules share one new set of shapes. The `Icon`
  // imported at the top would still read the old one.
  const [{ Icon }, { loadLaterIcons }] = await Promise.all([import('./Icon'), import('./iconShapes')]);
  const element = document.createElement('div');
  const root = createRoot(element);
  const drawn = () =>
    [...element.querySelectorAll('svg')].map((icon) => icon.querySelectorAll('path').length > 0);
  act(() =>
    root.render(
      <>
        <Icon name="close" color="#000" />
        <Icon name="wallet-outline" color="#000" />
      </>,
    ),
  );
  // Both icons have an `svg`, but only `close` is among the first shapes.
  expect(drawn()).toEqual([true, false]);
  // Drawing the missing icon has already started this load, so the call waits for the same
  // promise.
  await act(loadLaterIcons);
  expect(drawn()).toEqual([true, true]);
  act(() => root.unmount());
});

test('plugins can use every glyph of two icon sets, and an unknown name shows the fallback', async () => {
  const element = document.createElement('div');
  const root = createRoot(element);
  // `toString` would be found on a plain object's prototype, and `mci:` has a prefix but no glyph.
  const names = ['umbrella-outline', 'toString', 'mci:rotate-3d', 'mci:', undefined];
  act(() =>
    root.render(
      names.map((name) => <Icon key={String(name)} name={namedIcon(name, 'close')} color="#000" />),
    ),
  );
  const drawn = () =>
    [...element.querySelectorAll('svg')].map((icon) => [
      icon.getAttribute('viewBox'),
      icon.querySelector('path')?.getAttribute('d'),
    ]);
  // The undefined name resolves to `close` itself, which makes the last icon the reference for the
  // fallback.
  const close = drawn()[4];
  // Until its set has loaded, a named icon stays empty, since nobody knows yet whether the glyph
  // exists.
  expect(drawn().map(([, path]) => path)).toEqual([undefined, undefined, undefined, undefined, close?.[1]]);
  await act(() => Promise.all([loadIconShapes('own'), loadIconShapes('material')]));
  const ownSize = '0 0 512 512';
  expect(drawn()).toEqual([
    [ownSize, expect.any(String)],
    close,
    ['0 0 24 24', expect.any(String)],
    close,
    close,
  ]);
  // `expect.any(String)` would accept the fallback's path as well.
  expect(drawn()[0]).not.toEqual(close);
  act(() => root.unmount());
});
