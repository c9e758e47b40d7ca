// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { Icon } from './Icon';
import { loadLaterIcons } from './iconShapes';

test('an icon that is not at hand keeps its place and appears once it is loaded', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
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
  expect(drawn()).toEqual([true, false]);
  await act(loadLaterIcons);
  expect(drawn()).toEqual([true, true]);
  act(() => root.unmount());
});
