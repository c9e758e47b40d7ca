// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { type LayoutChangeEvent, View } from 'react-native';
import { expect, test, vi } from 'vitest';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));

/**
 * The JavaScript engine keeps the last getter defined on an event alive, and with it the whole screen around
 * the element.
 */
test('the element of a layout event is a plain value instead of a getter', async () => {
  let report: (entries: { target: Element }[]) => void = () => {};
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(callback: typeof report) {
        report = callback;
      }
      observe() {}
      unobserve() {}
    },
  );
  const onLayout = vi.fn<(event: LayoutChangeEvent) => void>();
  const root = createRoot(document.body);
  act(() => root.render(<View testID="measured" onLayout={onLayout} />));
  const target = document.querySelector('[data-testid=measured]');
  if (target) report([{ target }]);
  await vi.waitFor(() => expect(onLayout).toHaveBeenCalledOnce());
  const { nativeEvent } = onLayout.mock.lastCall?.[0] ?? {};
  expect(Object.getOwnPropertyDescriptor(nativeEvent, 'target')).toMatchObject({ value: target });
  act(() => root.unmount());
});
