/*
 * Runs pages, panels and sheets through both shells and several platforms, and checks that the
 * frame and the options of the stack fit together.
 */
import { expect, test } from 'vitest';
import { navFrame, navRouteOptions } from './navRouteKinds';

// The first three columns go in, the last three are expected. Undefined means that the option is
// not set: a native sheet names no animation, and an ordinary screen no presentation.
test.each([
  ['page', 'split', 'ios', 'native', undefined, 'default'],
  ['panel', 'split', 'ios', 'side', 'transparentModal', 'fade'],
  ['panel', 'split', 'web', 'side', 'transparentModal', 'none'],
  ['panel', 'stack', 'android', 'native', undefined, 'default'],
  ['panel', 'stack', 'web', 'native', undefined, 'default'],
  ['sheet', 'split', 'android', 'center', 'transparentModal', 'fade'],
  ['sheet', 'stack', 'ios', 'native', 'formSheet', undefined],
  ['sheet', 'stack', 'web', 'bottom', 'transparentModal', 'none'],
] as const)(
  'a %s on the %s shell (%s) is framed "%s"',
  (kind, shell, platform, frame, presentation, animation) => {
    const split = shell === 'split';
    const options = navRouteOptions(kind, split, platform);
    expect(navFrame(kind, split, platform)).toBe(frame);
    expect([options.presentation, options.animation]).toEqual([presentation, animation]);
  },
);
