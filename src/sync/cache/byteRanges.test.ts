/*
 * Checks the range arithmetic of piecewise downloads and the two places where HTTP headers come
 * in. Both ends of a range are inclusive, so a file of 10 bytes ends at 9 and ranges such as 0-4
 * and 5-9 touch. The last test starts from one acceptable answer and changes a few fields at a
 * time, so that each refusal is reached with its exact reason.
 */
import { expect, test } from 'vitest';
import {
  chunkIndices,
  chunkRange,
  chunkRangeAt,
  containsPoint,
  holes,
  mergeRanges,
  nextChunk,
  parseRangeHeader,
  type RangeAnswer,
  validateRangeBody,
} from './byteRanges';

const MIB = 1_048_576;

test('ranges that touch or overlap become one, and what they leave out are the holes', () => {
  // [7, 3] is empty and dropped. [5, 9] starts right after [0, 4] and joins it, while [22, 25]
  // lies within [20, 30] and must not shorten it.
  expect(
    mergeRanges([
      [5, 9],
      [7, 3],
      [0, 4],
      [20, 30],
      [22, 25],
    ]),
  ).toEqual([
    [0, 9],
    [20, 30],
  ]);
  expect(
    holes(10, [
      [5, 5],
      [2, 3],
    ]),
  ).toEqual([
    [0, 1],
    [4, 4],
    [6, 9],
  ]);
  // A range beyond the file's end must not stretch the last hole, which is cut at byte 9.
  expect(
    holes(10, [
      [0, 3],
      [20, 30],
    ]),
  ).toEqual([[4, 9]]);
  expect(holes(0, [[2, 3]])).toEqual([]);
  // Bytes 5 to 8 lie between the two ranges, and 10 is past the last one.
  expect(
    [4, 5, 9, 10].map((point) =>
      containsPoint(
        [
          [0, 4],
          [9, 9],
        ],
        point,
      ),
    ),
  ).toEqual([true, false, true, false]);
});

test('chunks cover a file without a gap and end with it', () => {
  // The end is inclusive: byte 1,048,576 is the first one of chunk 1, so both chunks are needed.
  expect(chunkIndices(0, MIB, MIB)).toEqual([0, 1]);
  expect(chunkIndices(5, 4, MIB)).toEqual([]);
  expect(chunkRangeAt(1, 1_500_000, MIB)).toEqual([MIB, 1_499_999]);
  expect(chunkRange([3, 9], 3)).toEqual([
    [3, 5],
    [6, 8],
    [9, 9],
  ]);
  expect(nextChunk(MIB, 1_500_000, MIB)).toEqual({ start: MIB, end: 1_499_999 });
  expect(nextChunk(5, 5, MIB)).toBeNull();
});

// A suffix longer than the file means the whole file, and an end past the last byte is clamped to
// it. An empty file has no byte that could satisfy a range.
test.each([
  [null, 200, 'none'],
  ['bytes=-500', 200, [0, 199]],
  ['bytes=-50', 200, [150, 199]],
  ['bytes=-0', 200, 'unsatisfiable'],
  ['bytes=199-', 200, [199, 199]],
  ['bytes=200-', 200, 'unsatisfiable'],
  ['bytes=10-5', 200, 'unsatisfiable'],
  [' bytes=0-999,2000- ', 500, [0, 499]],
  ['bytes=-', 200, 'unsatisfiable'],
  ['bytes=1-2x', 200, 'unsatisfiable'],
  ['items=0-5', 200, 'unsatisfiable'],
  ['bytes=0-', 0, 'unsatisfiable'],
])('the request header %s for %i bytes means %j', (header, size, meaning) => {
  const expected =
    typeof meaning === 'string' ? { kind: meaning } : { kind: 'range', start: meaning[0], end: meaning[1] };
  expect(parseRangeHeader(header, size)).toEqual(expected);
});

test('an answer is accepted only when it proves which bytes it contains', () => {
  // The unit is matched regardless of case, hence the capital B.
  const partial: RangeAnswer = {
    status: 206,
    contentRange: 'Bytes 10-19/100',
    bodyLength: 10,
    requestStart: 10,
    requestEnd: 19,
    totalSize: 100,
  };
  // A 200 carries no Content-Range, so it counts only if the whole file was requested and its full
  // length arrived.
  const whole = {
    ...partial,
    status: 200,
    contentRange: null,
    bodyLength: 100,
    requestStart: 0,
    requestEnd: 99,
  };
  expect(validateRangeBody(partial)).toEqual({ ok: true, range: [10, 19] });
  expect(validateRangeBody(whole)).toEqual({ ok: true, range: [0, 99] });

  // The checks run in a fixed order and the first failure gives the reason. The out-of-bounds case
  // therefore also moves requestEnd to 100, or the mismatch with the request would be reported
  // first.
  const refused: [Partial<RangeAnswer>, string][] = [
    [{ totalSize: 0 }, 'invalid totalSize 0'],
    [{ bodyLength: Number.NaN }, 'invalid bodyLength NaN'],
    [{ status: 200 }, '200 to a partial Range request (10-19); refusing to guess which bytes'],
    [{ ...whole, bodyLength: 99 }, '200 whole-file body length 99 != size 100'],
    [{ status: 416 }, 'unexpected status 416'],
    [{ contentRange: 'bytes 10-19/100 ok' }, 'missing or malformed Content-Range: bytes 10-19/100 ok'],
    [{ contentRange: undefined }, 'missing or malformed Content-Range: null'],
    [{ contentRange: 'bytes 10-19/*' }, 'relay reported an unknown total (bytes s-e/*)'],
    [{ contentRange: 'bytes 10-19/101' }, 'Content-Range total 101 disagrees with stat size 100'],
    [{ contentRange: 'bytes 10-18/100' }, 'Content-Range 10-18 does not match requested 10-19'],
    [
      { contentRange: 'bytes 10-100/100', requestEnd: 100 },
      'Content-Range 10-100 out of bounds for size 100',
    ],
    [{ bodyLength: 9 }, 'body length 9 != declared 10'],
  ];
  for (const [change, reason] of refused) {
    expect(validateRangeBody({ ...partial, ...change })).toEqual({ ok: false, reason });
  }
});
