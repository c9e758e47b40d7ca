import { expect, test } from 'vitest';
import { getOrder, getPosition, moveSlot, slotsOf } from './todoSlots';

const five = slotsOf([...'abcde'].map((id) => ({ id })));
const orderOf = (slots: ReturnType<typeof slotsOf>) =>
  Object.keys(slots)
    .sort((a, b) => (slots[a] ?? 0) - (slots[b] ?? 0))
    .join('');

test.each([
  ['to the top', 'c', 0, 'cabde'],
  ['to the end', 'b', 4, 'acdeb'],
  ['by one', 'd', 2, 'abdce'],
  ['before the first', 'c', -1, 'abcde'],
  ['behind the last', 'c', 5, 'abcde'],
  ['that is not there', 'constructor', 1, 'abcde'],
])('a row moves %s', (_, id, target, order) => {
  expect(orderOf(moveSlot(five, id, target))).toBe(order);
});

test('a row moves to the next slot when it is halfway there', () => {
  expect([33, 34, 101, 102, -34, -35].map((moved) => getOrder(getPosition(1) + moved))).toEqual([
    1, 2, 2, 3, 1, 0,
  ]);
});
