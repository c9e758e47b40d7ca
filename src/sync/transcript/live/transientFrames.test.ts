/*
 * Checks how a record's numbers are judged against the last admitted ones, here epoch 3 and seq 4,
 * and which numbers count as usable at all.
 */
import { expect, test } from 'vitest';
import { admitTransientFrame, readTransientFrameId } from './transientFrames';

const cursor = { epoch: 3, seq: 4 };

test.each([
  ['the next one', { epoch: 3, seq: 5 }, { admit: true, catchUp: false, verdict: 'accept' }],
  ['the same one', { epoch: 3, seq: 4 }, { admit: false, catchUp: false, verdict: 'drop-stale' }],
  ['one too far', { epoch: 3, seq: 6 }, { admit: true, catchUp: true, verdict: 'gap' }],
  ['one of an earlier stream', { epoch: 2, seq: 9 }, { admit: false, catchUp: false, verdict: 'drop-epoch' }],
  ['one of a new stream', { epoch: 4, seq: 9 }, { admit: true, catchUp: false, verdict: 'init' }],
])('%s', (_name, frameId, expected) => {
  // Only an admitted record moves the cursor. A dropped one must not, or the records that follow
  // would be measured against an old number.
  expect(admitTransientFrame(cursor, frameId)).toEqual({
    ...expected,
    cursor: expected.admit ? frameId : cursor,
  });
});

// Both numbers must be whole and not negative, and a numeric string doesn't count. Otherwise the
// id is null, which is accepted without any comparison.
test.each([{}, { _epoch: 3 }, { _epoch: 3, _seq: -1 }, { _epoch: 0.5, _seq: 1 }, { _epoch: '3', _seq: 1 }])(
  'a record with the numbers %j always passes and leaves the cursor alone',
  (data) => {
    expect(admitTransientFrame(cursor, readTransientFrameId(data))).toMatchObject({ admit: true, cursor });
  },
);
