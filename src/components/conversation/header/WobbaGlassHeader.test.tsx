// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { wobbaGlassHeaderContentHeight } from '@/components/wobba/glassMetrics';
import { WobbaGlassHeader } from './WobbaGlassHeader';
import { WobbaGlassRight } from './WobbaGlassRight';

// Hoisted code runs before the imports, so the screen's orientation and React's flag are already
// set when the imported modules load. Without the flag, React warns about the use of `act`.
vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

// Replaces the insets of a device with a fixed top of 0, so the header can be drawn without a
// provider around it.
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));

let root: ReturnType<typeof createRoot>;
/**
 * `act` lets React finish its updates, so a test can look at the document right after drawing.
 */
const draw = (element: ReactNode) => act(() => root.render(element));
/**
 * A function rather than a stored element, so that each check looks at what is in the document at
 * that moment.
 */
const profile = () => document.querySelector<HTMLElement>('[data-testid=glass-header-profile]');

beforeEach(() => {
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  // Unmounting comes first, so that React can run its cleanups while its nodes are still in place.
  // Emptying the body then removes the container, which would otherwise remain for the next test.
  act(() => root.unmount());
  document.body.replaceChildren();
});

test('the height that the header covers, on phones and in wide windows', () => {
  // The argument is `compact`: true stands for phones and gives 128, false for wide windows and
  // gives 108.
  expect([true, false].map(wobbaGlassHeaderContentHeight)).toEqual([128, 108]);
});

test("the face shows the persona's name, and can be pressed only if there is a profile", () => {
  const open = vi.fn();
  draw(<WobbaGlassHeader name="Ada" alert onProfilePress={open} />);
  act(() => profile()?.click());
  expect(open).toHaveBeenCalledOnce();
  expect(profile()?.getAttribute('aria-label')).toContain('something waits');

  // Draws into the same root, now without a handler. The count of calls stays at one, which shows
  // that the second press did nothing.
  draw(<WobbaGlassHeader name="Ada" />);
  act(() => profile()?.click());
  expect(open).toHaveBeenCalledOnce();
  expect(profile()?.getAttribute('aria-label')).toBe('Profile of Ada');
});

test.each([
  ['row', 'pending paneToggle memory call threads search'],
  ['pill', 'search paneToggle memory call pending threads'],
] as const)('the actions of a %s, without those that are hidden or missing', (arrangement, order) => {
  const names = order.split(' ');
  // The slots are plain words with a space after them, so the text of the document shows which
  // actions were drawn and in what order.
  const slots = { paneToggle: 'paneToggle ', memory: 'memory ', call: 'call ', search: 'search ' };
  const all = { ...slots, pending: 'pending ', threadsPill: 'threads ' };
  const shown = () => document.body.textContent?.trim();

  draw(<WobbaGlassRight arrangement={arrangement} visibleButtons={names} {...all} />);
  expect(shown()).toBe(order);
  // 'threads' is visible but has no slot here, and 'search' has a slot but isn't visible, so both
  // drop out. The visible names list call before memory, yet memory comes first: the arrangement
  // sets the order, not the list.
  draw(
    <WobbaGlassRight arrangement={arrangement} visibleButtons={['threads', 'call', 'memory']} {...slots} />,
  );
  expect(shown()).toBe('memory call');
});
