/*
 * Checks how goals are read from loosely typed input and when two of them count as equal.
 */
import { expect, test } from 'vitest';
import { goalStateEqual, parseGoalState } from './goalState';

const sent = { objective: 'Ship it', status: 'active', createdAt: '2026-01-01', updatedAt: '2026-01-02' };
const goal = { ...sent, tokenBudget: null, tokensUsed: 0, consecutiveFailures: 0 };

// An empty text is coerced to 0, so a budget of "" becomes 0, while a null budget stays null.
// "many" becomes NaN, which fails the goal as a whole.
test.each([
  ['with the bare minimum', sent, goal],
  [
    'with a count as text',
    { ...sent, tokensUsed: '12', tokenBudget: '' },
    { ...goal, tokensUsed: 12, tokenBudget: 0 },
  ],
  ['with null counts', { ...sent, tokensUsed: null, tokenBudget: null }, goal],
  ['with a count that is no number', { ...sent, tokensUsed: 'many' }, null],
  ['of an unknown status', { ...sent, status: 'resting' }, null],
  ['that is null', null, null],
])('a goal %s is read', (_, value, expected) => {
  expect(parseGoalState(value)).toEqual(expected);
});

test('goals are equal by their fields, and null is not the same as none', () => {
  const parsed = parseGoalState(sent);
  // Each parse makes a new object, so this can only hold by comparing fields.
  expect(goalStateEqual(parsed, parseGoalState(sent))).toBe(true);
  expect(goalStateEqual(parsed, parseGoalState({ ...sent, tokensUsed: 1 }))).toBe(false);
  expect(goalStateEqual(parsed, null)).toBe(false);
  expect(goalStateEqual(undefined, null)).toBe(false);
});
