import { expect, test } from 'vitest';
import { plusItemTestId, plusMenuPlacement } from './plusMenu';

test.each([
  ['fits', 700, 300, { top: 60, bottom: 780 }, { shift: 0, maxHeight: null }],
  [
    'is taller than the room above the button',
    400,
    900,
    { top: 60, bottom: 780 },
    { shift: 0, maxHeight: 340 },
  ],
  ['would lie under the lower edge', 800, 300, { top: 60, bottom: 780 }, { shift: -20, maxHeight: null }],
])('a menu that %s', (_case, anchorY, contentHeight, room, placement) => {
  expect(plusMenuPlacement({ anchorY, contentHeight, room })).toEqual(placement);
});

test('colons and spaces in an id are replaced in its test id', () => {
  expect(plusItemTestId('plugin:mail:send it')).toBe('composer-plus-menu-item-plugin-mail-send-it');
});
