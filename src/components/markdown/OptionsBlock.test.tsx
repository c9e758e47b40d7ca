// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { RenderOptionsBlock } from './OptionsBlock';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({}));

test('an option is sent as it is read, and not again while it is on its way', async () => {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  let take = () => {};
  const taken = new Promise<void>((resolve) => {
    take = resolve;
  });
  const answer = vi.fn(() => taken);
  await act(async () =>
    root.render(<RenderOptionsBlock selectable items={['Yes\u{e0021}', 'No']} onOptionPress={answer} />),
  );
  const press = (index: number) => act(async () => page.querySelectorAll('button')[index]?.click());
  await press(0);
  await press(0);
  expect(answer.mock.calls).toEqual([[{ title: 'Yes\ufffd' }]]);
  await press(1);
  expect(answer).toHaveBeenCalledTimes(2);

  await act(async () => take());
  await press(0);
  expect(answer).toHaveBeenCalledTimes(3);
});
