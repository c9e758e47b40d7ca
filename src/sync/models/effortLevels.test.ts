/*
 * Checks that levels are offered in the order of `EFFORT_LEVELS`, however the model lists them,
 * and that unknown names are dropped.
 */
import { expect, test } from 'vitest';
import { shownEffortLevels } from './effortLevels';

test.each([
  [undefined, 'default,low,medium,high,xhigh,max'],
  [[], 'default,low,medium,high,xhigh,max'],
  [['high'], 'default,high'],
  [['max', 'low'], 'default,low,max'],
  [['extreme'], 'default'],
])('a model that knows %j is offered %s', (available, shown) => {
  expect(
    shownEffortLevels(available)
      .map(({ value }) => value)
      .join(),
  ).toBe(shown);
});
