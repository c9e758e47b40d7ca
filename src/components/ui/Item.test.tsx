// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { Item } from './Item';
import { ItemGroup } from './ItemGroup';
import { Switch } from './Switch';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('@/utils/copyTextToClipboard', () => ({ copyTextToClipboard: vi.fn(async () => 'copied') }));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));

let root: ReturnType<typeof createRoot>;
const draw = (element: ReactNode) => act(() => root.render(element));
const find = (selector: string) =>
  document.querySelector<HTMLElement>(selector) ?? expect.fail(`no ${selector}`);
const hasChevron = () => document.querySelector('svg') !== null;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
  vi.useRealTimers();
});

async function hold(ms: number, release = () => key('keyup')) {
  key('keydown');
  await act(() => vi.advanceTimersByTimeAsync(ms));
  release();
  await act(() => vi.runAllTimersAsync());
}

function key(type: 'keydown' | 'keyup') {
  act(() => {
    find('button').dispatchEvent(new KeyboardEvent(type, { key: 'Enter', bubbles: true }));
  });
}

test.each([
  [{ copy: true, subtitle: 'Ada', detail: '1.0' }, '1.0'],
  [{ copy: true, subtitle: 'Ada', detail: '' }, 'Ada'],
  [{ copy: true }, 'Version'],
  [{ copy: 'v1', detail: '1.0' }, 'v1'],
])('a long press on the row %j copies %s and shows a confirmation', async (row, text) => {
  draw(<Item title="Version" {...row} />);
  await hold(500);
  expect(copyTextToClipboard).toHaveBeenCalledExactlyOnceWith(text);
  expect(Modal.alert).toHaveBeenCalledExactlyOnceWith('Copied', 'Version copied to clipboard');
});

test('a row that is released early, unmounted, or has its own `onPress` copies nothing', async () => {
  draw(<Item title="Version" copy />);
  await hold(499);
  await hold(499, () => draw(null));
  draw(<Item title="Version" copy onPress={() => {}} />);
  await hold(500);
  expect(copyTextToClipboard).not.toHaveBeenCalled();
});

test('a copy that fails is not announced', async () => {
  vi.mocked(copyTextToClipboard).mockResolvedValueOnce('failed');
  draw(<Item title="Version" copy />);
  await hold(500);
  expect(Modal.alert).not.toHaveBeenCalled();
});

test.each([
  ['a press', { onPress: () => {} }, 'Rowvalue', true],
  ['nothing to press', {}, 'Rowvalue', false],
  ['an empty copy', { copy: '' }, 'Rowvalue', false],
  ['an element at its end', { onPress: () => {}, rightElement: <b>!</b> }, 'Row!', false],
  [
    'both asked for',
    { onPress: () => {}, rightElement: <b>!</b>, chevronBesideRightElement: true },
    'Row!',
    true,
  ],
])('the value and the chevron of a row with %s', (_with, row, text, chevron) => {
  draw(<Item title="Row" detail="value" {...row} />);
  expect([document.body.textContent, hasChevron()]).toEqual([text, chevron]);
});

test('a busy row ignores presses, and keeps the focus that browsers take from what has `disabled`', () => {
  const onPress = vi.fn();
  draw(<Item title="Check for updates" loading onPress={onPress} />);
  act(() => find('button').click());
  expect([find('button').hasAttribute('disabled'), onPress.mock.calls]).toEqual([false, []]);
});

test('a switch is labelled by its row, and toggling it does not press the row', () => {
  const [onPress, onValueChange] = [vi.fn(), vi.fn()];
  draw(
    <Item
      title="Dictation"
      onPress={onPress}
      rightElement={<Switch value={false} onValueChange={onValueChange} />}
    />,
  );
  const control = find('[role=switch]');
  act(() => control.click());
  expect(control.getAttribute('aria-label')).toBe('Dictation');
  expect([onValueChange.mock.calls, onPress.mock.calls]).toEqual([[[true]], []]);
});

test('every row of a group but the last has a divider, unless it wants none', () => {
  const received: string[] = [];
  const Row = ({ name, showDivider }: { name: string; showDivider?: boolean }) => {
    received.push(`${name} ${showDivider}`);
    return null;
  };
  const group = (last: ReactNode) => (
    <ItemGroup>
      <Row name="first" />
      <Row name="second" showDivider={false} />
      <Row name="third" />
      {last}
    </ItemGroup>
  );
  draw(group(<Row name="last" />));
  expect(received).toEqual(['first true', 'second false', 'third true', 'last false']);
  received.length = 0;
  draw(group(null));
  expect(received).toContain('third true');
});
