/*
 * Typewriters run on a clock that the tests move by hand, so the size of a released piece follows
 * from plain arithmetic. A push makes all pending text due eight frames later, and passing time
 * ends the frames that release it. The last test goes through the shared registry and store
 * instead.
 */
import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../../store/storage';
import {
  clearLiveText,
  LiveTypewriter,
  registerLiveTypewriter,
  splitTypewriterHead,
  TYPEWRITER_FRAME_MS,
} from './liveTypewriter';

function typewriter() {
  const clock = manualClock();
  const emitted: string[] = [];
  const output = { emit: (text: string) => emitted.push(text), isStale: vi.fn(() => false), onIdle: vi.fn() };
  return { typewriter: new LiveTypewriter(output, clock), clock, emitted, ...output };
}

test('text that comes in bursts is released in order, evenly and once a frame', () => {
  const { typewriter: writer, clock, emitted, onIdle } = typewriter();
  const bursts = ['a'.repeat(64), 'b'.repeat(64), 'c'.repeat(64)];
  for (const burst of bursts) {
    for (const character of burst) writer.push(character, TYPEWRITER_FRAME_MS);
    // The first burst goes out at 64 / 8 = 8 characters a frame, which leaves 32 when the second
    // arrives. Then 96 are pending and 12 go out a frame; after the third burst it is 112 and 14.
    clock.pass(4 * TYPEWRITER_FRAME_MS);
  }
  expect(emitted).toHaveLength(12);
  expect(Math.max(...emitted.map(({ length }) => length))).toBeLessThan(25);
  expect(onIdle).not.toHaveBeenCalled();
  clock.pass(1000);
  expect(emitted.join('')).toBe(bursts.join(''));
  expect(onIdle).toHaveBeenCalledOnce();
});

test('late frames don’t hold the text up', () => {
  const { typewriter: writer, clock, emitted } = typewriter();
  writer.push('a'.repeat(80), TYPEWRITER_FRAME_MS);
  // The frame ends at 128 ms instead of 32. Half of the 256 ms until the text is due has passed,
  // so half of the 80 characters go out.
  vi.spyOn(clock, 'now').mockReturnValue(4 * TYPEWRITER_FRAME_MS);
  clock.pass(TYPEWRITER_FRAME_MS);
  expect(emitted).toEqual(['a'.repeat(40)]);
});

test('with frames of no length, what comes within one frame of the display is released together', () => {
  const { typewriter: writer, clock, emitted } = typewriter();
  for (const word of ['One ', 'two ', 'three']) writer.push(word, 0);
  expect(emitted).toEqual([]);
  // The wait is still 16 ms, and by then the text is already due. The second frame in these 32 ms
  // finds nothing pending.
  clock.pass(TYPEWRITER_FRAME_MS);
  expect(emitted).toEqual(['One two three']);
});

test('a flush releases the rest at once; once stale, nothing is released', () => {
  const { typewriter: writer, clock, emitted, isStale, onIdle } = typewriter();
  writer.push('Hello', TYPEWRITER_FRAME_MS);
  writer.flush();
  expect([emitted, onIdle.mock.calls.length]).toEqual([['Hello'], 1]);
  isStale.mockReturnValue(true);
  writer.push('lost', TYPEWRITER_FRAME_MS);
  // The frame finds the output stale and drops the text, which is the second idle call. The flush
  // below makes the third.
  clock.pass(1000);
  writer.push('lost', TYPEWRITER_FRAME_MS);
  writer.flush();
  expect([emitted, onIdle.mock.calls.length]).toEqual([['Hello'], 3]);
});

test('a split loses nothing and breaks no character', () => {
  // Four emoji are eight code units, so an eighth would end inside the first one; the head takes
  // both halves.
  for (const text of ['', 'a', '👋'.repeat(4), 'x👋'.repeat(9)]) {
    const { head, tail } = splitTypewriterHead(text);
    expect(head + tail).toBe(text);
    expect(head.isWellFormed() && (head !== '' || text === '')).toBe(true);
  }
});

test('clearing the live text drops the pending text of the session’s typewriters, and of no others', () => {
  const [one, two, other] = [typewriter(), typewriter(), typewriter()];
  for (const { typewriter: writer } of [one, two, other]) writer.push('Hello', TYPEWRITER_FRAME_MS);
  const unregister = registerLiveTypewriter('a', one.typewriter);
  // The first typewriter leaves the registry while the session is being cleared, and the second
  // must still be reached.
  one.onIdle.mockImplementation(unregister);
  const ends = [registerLiveTypewriter('a', two.typewriter), registerLiveTypewriter('b', other.typewriter)];
  const generation = storage.getState().getLiveStreamGeneration('a');
  clearLiveText('a', 'canonical');
  for (const { clock } of [one, two, other]) clock.pass(1000);
  expect([one, two, other].map(({ emitted }) => emitted.join(''))).toEqual(['', '', 'Hello']);
  expect(storage.getState().getLiveStreamGeneration('a')).toBe(generation + 1);
  for (const end of ends) end();
});
