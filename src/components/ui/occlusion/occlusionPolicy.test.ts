import { expect, test } from 'vitest';
import { desiredOcclusion, overlayRightInset } from './occlusionPolicy';

test('a covered pane is frozen, or hidden if the host can not freeze it', () => {
  expect(desiredOcclusion('frozen', ['live', 'frozen', 'hidden'])).toBe('frozen');
  expect(desiredOcclusion('frozen', ['live', 'hidden'])).toBe('hidden');
  expect(desiredOcclusion('parked', ['live', 'hidden'])).toBe('live');
  expect(desiredOcclusion('frozen', ['live'])).toBeNull();
});

const docked = { visible: true, reservesColumn: true, width: 460 };
const overlaid = { ...docked, reservesColumn: false };

test.each([
  ['covers a pane that makes way', 'portal', docked, true, 0],
  ['covers its column too', 'tree', docked, true, -460],
  ['covers it where the tree reaches below it', 'tree', overlaid, true, 0],
  ['keeps left of a pane that stays, in window units', 'portal', docked, false, 920],
  ['ends with the tree where the column begins', 'tree', docked, false, 0],
  ['keeps left of a pane over the tree', 'tree', overlaid, false, 460],
] as const)('an overlay %s', (_what, space, pane, occludes, inset) => {
  const placement = { pane, nativeMode: 'live', scale: 2, space, occludes } as const;
  expect(overlayRightInset(placement)).toBe(inset);
  expect(overlayRightInset({ ...placement, nativeMode: 'parked' })).toBe(0);
});
