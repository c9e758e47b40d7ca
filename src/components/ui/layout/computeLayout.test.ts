import { expect, test } from 'vitest';
import { computeLayout, headerArrangementFor, headerButtonsFor, shellSizing } from './computeLayout';
import { layoutInput } from './layoutInput.fixture';

const open = { open: true };
const tablet = { platform: 'android', formFactor: 'tablet' } as const;
const phone = { platform: 'android', formFactor: 'phone' } as const;

/** The columns show the sidebar, main column, browser pane, context rail, density and native pane. */
test.each([
  [{}, 'docked 432 | 432 +1008 | none | rail 1134 | regular | parked'],
  [{ pane: open }, 'docked 432 | 432 +548 | dock 980 +460 | - | compact | live'],
  [{ width: 900, pane: open }, 'drawer toggle | 0 +440 | dock 440 +460 | - | compact | live'],
  [{ width: 700, pane: open }, 'docked 250 | 250 +450 | overlay 240 +460 | - | compact | live'],
  [{ width: 1920, pane: open }, 'docked 520 | 520 +940 | dock 1460 +460 | - | regular | live'],
  [{ width: 2560, pane: open }, 'docked 520 | 520 +1580 | dock 2100 +460 | rail 1794 | wide | live'],
  [{ pane: { ...open, width: 1200 } }, 'drawer toggle | 0 +320 | dock 320 +1120 | - | compact | live'],
  [
    { pane: { ...open, presentation: 'overlay' } },
    'docked 432 | 432 +1008 | overlay 980 +460 | rail 1134 | regular | live',
  ],
  [{ sidebar: { mode: 'rail' } }, 'rail 64 | 64 +1376 | none | rail 1134 | wide | parked'],
  [{ sidebar: { mode: 'rail', railWidth: 0 } }, 'drawer toggle | 0 +1440 | none | rail 1134 | wide | parked'],
  [{ sidebar: { mode: 'hidden' } }, 'hidden toggle | 0 +1440 | none | rail 1134 | wide | parked'],
  [{ sidebar: { width: 600 } }, 'docked 520 | 520 +920 | none | - | regular | parked'],
  [
    { sidebar: { width: 600 }, drag: { sidebarWidth: 300, paneWidth: null } },
    'docked 300 | 300 +1140 | none | rail 1134 | wide | parked',
  ],
  [{ hasAppAccess: false }, 'drawer | 0 +1440 | none | rail 1134 | wide | parked'],
  [{ context: { kind: 'wobba' } }, 'docked 432 | 432 +1008 | none | - | regular | parked'],
  [{ width: 500, context: { kind: 'thread' } }, 'drawer | 0 +500 | none | - | compact | parked'],
  [{ platform: 'linux', pane: open }, 'docked 432 | 432 +1008 | none | rail 1134 | regular | parked'],
  [{ ...tablet, width: 1000, height: 700 }, 'docked 300 | 300 +700 | none | - | regular | parked'],
  [{ ...phone, width: 400, height: 800 }, 'drawer | 0 +400 | none | - | compact | parked'],
  [{ ...phone, width: 1100, height: 800 }, 'drawer | 0 +1100 | none | - | regular | parked'],
  // A pane that slides out is still laid out. While it slides in, the host keeps the native pane parked.
  [{ paneAnim: 'closing' }, 'docked 432 | 432 +548 | dock 980 +460 | - | compact | live'],
  [{ pane: open, paneAnim: 'opening' }, 'docked 432 | 432 +548 | dock 980 +460 | - | compact | parked'],
  [
    { pane: open, overlays: ['popover', 'modal'] },
    'docked 432 | 432 +548 | dock 980 +460 | - | compact | frozen',
  ],
] as const)('%o', (change, expected) => {
  const { sidebar, pane, rects, density, nativePane } = computeLayout(layoutInput(change));
  const { main, contextRail } = rects;
  const parts = [
    `${sidebar.mode}${sidebar.docked ? ` ${sidebar.width}` : ''}${sidebar.showToggle ? ' toggle' : ''}`,
    `${main.x} +${main.width}`,
    pane.visible ? `${pane.presentation} ${rects.pane.x} +${rects.pane.width}` : pane.presentation,
    contextRail.width > 0 ? `rail ${contextRail.x}` : '-',
    density,
    nativePane.mode,
  ];
  expect(parts.join(' | ')).toBe(expected);
});

test('the layout does not depend on the scale, which does not apply to a measured shell', () => {
  const layout = computeLayout(layoutInput());
  expect(computeLayout(layoutInput({ width: 2880, height: 1800, scale: 2 }))).toEqual(layout);
  expect(computeLayout(layoutInput({ width: 1, height: 1800, scale: 2, shellWidth: 1440 }))).toEqual(layout);
});

test('anchored overlays end where a pane over the main column begins', () => {
  const anchored = (width: number) =>
    computeLayout(layoutInput({ width, pane: { open: true, presentation: 'overlay' } })).overlay.anchored;
  expect(anchored(1440)).toEqual({ x: 432, y: 0, width: 548, height: 900 });
  expect(anchored(700).width).toBe(0);
});

test('the header has the buttons of the screen in front', () => {
  const every = { local: true, hasCall: true, hasMemory: true, pendingInHeader: true, hasSearch: true };
  const buttons = (kind: 'normal' | 'thread' | 'wobba', split: boolean) =>
    headerButtonsFor({ ...every, kind, split }).join(' ');
  expect(buttons('wobba', true)).toBe('pending paneToggle memory call threads');
  expect(buttons('wobba', false)).toBe('pending memory call search');
  expect(buttons('thread', true)).toBe('paneToggle memory');
  expect(buttons('normal', true)).toBe('paneToggle');
  expect(buttons('normal', false)).toBe('');
  expect([headerArrangementFor('wide', true), headerArrangementFor('wide', false)]).toEqual(['row', 'pill']);
});

test('the shell has a drawer if no sidebar is docked, and the main column keeps its minimum width', () => {
  const sizing = (change: Parameters<typeof layoutInput>[0]) =>
    shellSizing(computeLayout(layoutInput(change)));
  expect(sizing({ width: 900, pane: open })).toMatchObject({ drawerWidth: 280, contentColumnWidth: 440 });
  expect(sizing({ ...phone, width: 300 }).contentColumnWidth).toBe(320);
});
