import { expect, test } from 'vitest';
import { decideHomeScreen } from './homeDecision';

test.each([
  ['wobba', true, 's', 'wobba-home'],
  ['wobba', false, 's', 'wobba-tabs'],
  ['pending', false, 's', 'pending'],
  ['legacy', false, 's', 'conversation'],
  ['legacy', false, '', 'main'],
  ['legacy', true, 's', 'main'],
] as const)(
  'in the mode %s, split: %s, with the session "%s", the home is %s',
  (mode, split, session, screen) => {
    expect(decideHomeScreen({ mode, split, session })).toBe(screen);
  },
);
