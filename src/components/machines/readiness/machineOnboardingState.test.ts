import { expect, test } from 'vitest';
import { describeDaemonFailureKind } from './machineOnboardingState';

test('an unknown kind of failure is described as a time-out', () => {
  expect(describeDaemonFailureKind('out-of-memory')).toBe(describeDaemonFailureKind('connect-timeout'));
});
