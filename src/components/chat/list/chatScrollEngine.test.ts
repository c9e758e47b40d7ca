/*
 * Drives a ChatScrollEngine without a rendered list. Its ports and the surface it scrolls are
 * mocks, and its clock moves only by hand. A test reports scroll positions, lets time pass, and
 * reads from the mocks what the engine has asked for. Each test builds its own set, so no state
 * passes from one to the next, but within a test the order of scrolls and clock steps decides the
 * result.
 */
import { expect, test, vi } from 'vitest';
import { settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { manualClock } from '@/utils/manualClock.fixture';
import type { ReaderPlace } from '../scroll/readerPlace';
import { ChatScrollEngine } from './chatScrollEngine';

/**
 * The surface starts out not following its end, with older messages to load and no newer ones.
 */
function shown() {
  const clock = manualClock();
  clock.pass(10_000);
  // One object that the engine reads through its port, so a test can change `hasNewerMessages`
  // midway.
  const transcript = { messages: [], hasOlderMessages: true, hasNewerMessages: false, isLoadingOlder: false };
  const ports = {
    loadOlderMessages: vi.fn(async () => true),
    loadNewerMessages: vi.fn(async () => true),
    loadLatestMessages: vi.fn(async () => true),
    transcript: () => transcript,
    showFarFromTail: vi.fn(),
    highlight: vi.fn(),
    showLoadingNewer: vi.fn(),
  };
  const surface = {
    isFollowing: vi.fn(() => false),
    scrollToTail: vi.fn(),
    leaveTail: vi.fn(),
    scrollToLast: vi.fn(),
    followIfNearTail: vi.fn(),
    isLowerThan: vi.fn(),
    scrollToRow: vi.fn(),
    scrollToWords: vi.fn(),
    readerPlace: vi.fn<() => ReaderPlace | null | undefined>(() => null),
    showPlace: vi.fn(),
    returnTo: vi.fn(() => false),
  };
  const engine = new ChatScrollEngine('s1', ports, clock);
  // Runs the load at once and waits for it, without keeping any place.
  engine.attach({ ...surface, keepPlaceDuring: async (load) => void (await load(() => {})) });
  // The content is 5000 px high and the viewport 600, so the end is at offset 4400, and the
  // distance from it is 4400 minus the offset.
  const scroll = (offsetY: number, viewportHeight = 600) =>
    engine.moved({ offsetY, viewportHeight, contentHeight: 5000 });
  // Clears the mock first, so that the answer concerns this one call.
  const loadsAtStart = () => {
    ports.loadOlderMessages.mockClear();
    engine.startReached();
    return ports.loadOlderMessages.mock.calls.length === 1;
  };
  return { engine, clock, transcript, ports, surface, scroll, loadsAtStart };
}

// After the first page, a full second has passed, so only distance is lacking: 600 px is not
// enough, nor is 200 px in a viewport of 150, but 601 is. Then the distance is there and only time
// is lacking: 799 ms is too short, 800 is enough.
test('one pull upwards brings one page: the next needs some distance from the top, and a pause', () => {
  const { clock, scroll, loadsAtStart } = shown();
  expect(loadsAtStart()).toBe(true);
  clock.pass(1000);
  scroll(600);
  scroll(200, 150);
  expect(loadsAtStart()).toBe(false);
  scroll(601);
  expect(loadsAtStart()).toBe(true);
  scroll(601);
  clock.pass(799);
  expect(loadsAtStart()).toBe(false);
  clock.pass(1);
  expect(loadsAtStart()).toBe(true);
});

// Reaching the start is ignored while the list follows its end, whereas `loadOlder` goes through.
test('a list that follows its end loads older pages only by hand', () => {
  const { engine, ports, surface, loadsAtStart } = shown();
  surface.isFollowing.mockReturnValue(true);
  expect(loadsAtStart()).toBe(false);
  engine.loadOlder();
  expect(ports.loadOlderMessages).toHaveBeenCalledOnce();
});

// The offsets follow a `readLast` that has left the end. Going from 3000 to 3400 keeps the return
// to the end pending, while going back to 2900 cancels it.
test.each([
  ['stays there', [3000], 1],
  ['scrolls on to the answers', [3000, 3400], 1],
  ['scrolls up', [3000, 2900], 0],
])(
  'a list that has left its end for a long request follows it again after the answer, if the reader %s',
  (_, offsets, times) => {
    const { engine, surface, scroll } = shown();
    surface.isFollowing.mockReturnValue(true);
    surface.scrollToLast.mockReturnValue(true);
    engine.readLast(700);
    surface.isFollowing.mockReturnValue(false);
    for (const offset of offsets) scroll(offset);
    // The second call shows that the return happens once: the expected count stays 1.
    engine.requestEnded();
    engine.requestEnded();
    expect(surface.scrollToTail).toHaveBeenCalledTimes(times);
  },
);

// Offset 4100 is exactly 300 px from the end and doesn't count as far; 4099 is 301 px away and
// does. Moving on while far reports nothing new. The last scroll is 2400 px away, but the list is
// following its end, so it stays silent.
test('the list is notified only when scrolling crosses 300 px from the end, and not on its way there', () => {
  const { ports, surface, scroll } = shown();
  for (const offset of [4400, 4100, 4099, 2000, 4099, 4100]) scroll(offset);
  surface.isFollowing.mockReturnValue(true);
  scroll(2000);
  expect(ports.showFarFromTail.mock.calls).toEqual([[true], [false]]);
});

// The first jump scrolls with `true` and loads nothing. The second, with newer messages
// outstanding, scrolls twice with `false`; the wait is needed because the load is asynchronous.
test('the jump to the end loads the latest page only when the rows do not reach it', async () => {
  const { engine, transcript, ports, surface } = shown();
  engine.jumpToLatest();
  expect(ports.loadLatestMessages).not.toHaveBeenCalled();
  transcript.hasNewerMessages = true;
  engine.jumpToLatest();
  await vi.waitFor(() => expect(surface.scrollToTail.mock.calls).toEqual([[true], [false], [false]]));
});

// Row `a` gets two attempts within 120 ms before `b` takes over, and none after that. In both
// jumps the first attempt passes `false` and the later ones `true`. The highlight is still there
// 4599 ms after the jump to `b` and gone at 4600, so its four seconds don't count from the jump
// itself.
test('a jump is tried six times and highlights its row for four seconds; a newer jump ends the attempts', () => {
  const { engine, clock, ports, surface } = shown();
  engine.jumpToRow('a');
  expect(surface.leaveTail).toHaveBeenCalled();
  clock.pass(120);
  engine.jumpToRow('b');
  clock.pass(4599);
  expect(surface.scrollToRow.mock.calls).toEqual([
    ['a', false],
    ['a', true],
    ['b', false],
    ...Array(5).fill(['b', true]),
  ]);
  expect(ports.highlight).toHaveBeenLastCalledWith('b');
  clock.pass(1);
  expect(ports.highlight).toHaveBeenLastCalledWith(null);
});

// At 4000 the end is 400 px away, too far for a load. Between 4200 and 4400 just one load starts,
// although both are near enough, because the first is still running.
test('who reads on to the end of a window gets the newer messages, one load at a time, and stays where they are', async () => {
  const { engine, transcript, ports, surface, scroll } = shown();
  const loads = () => ports.loadNewerMessages.mock.calls.length;
  transcript.hasNewerMessages = true;
  scroll(4000);
  expect(loads()).toBe(0);
  scroll(4200);
  surface.isFollowing.mockReturnValue(true);
  // Lets the mock behave like a list that really leaves its end, which the engine must ask for so
  // that the new rows don't carry the reader along.
  surface.leaveTail.mockImplementation(() => surface.isFollowing.mockReturnValue(false));
  scroll(4400);
  expect([loads(), surface.isFollowing()]).toEqual([1, false]);
  await settled();
  scroll(4400);
  expect(loads()).toBe(2);
  await settled();

  // What a machine can't return is requested again when the reader comes back, or the machine.
  ports.loadNewerMessages.mockResolvedValue(false);
  // The third load returns false, and staying near the end at 4300 doesn't repeat it. Going 700 px
  // away and coming back does, and so does `retryNewer` without any scrolling.
  scroll(4400);
  await settled();
  scroll(4300);
  expect(loads()).toBe(3);
  scroll(3700);
  scroll(4300);
  expect(loads()).toBe(4);
  await settled();
  engine.retryNewer();
  expect(loads()).toBe(5);
});

// Here the list is already following its end at the first scroll, and again after the jump. Unlike
// a reader who scrolls there, it neither loads page by page nor leaves the end. The latest page is
// requested twice: by the jump and by `retryNewer`.
test('a list that was opened at its end, or led there, waits for the newest page', async () => {
  const { engine, transcript, ports, surface, scroll } = shown();
  surface.isFollowing.mockReturnValue(true);
  transcript.hasNewerMessages = true;
  scroll(4400);
  surface.isFollowing.mockReturnValue(false);
  scroll(1000);
  engine.jumpToLatest();
  surface.isFollowing.mockReturnValue(true);
  scroll(4400);
  expect([ports.loadNewerMessages.mock.calls, surface.leaveTail.mock.calls]).toEqual([[], []]);
  await settled();
  engine.retryNewer();
  expect(ports.loadLatestMessages).toHaveBeenCalledTimes(2);
});

// The first attempt fails and the second succeeds, so the rest of the second brings no third.
// Until then, the engine gives the place it is heading for as the reader's place.
test('a return highlights nothing, and ends once the row has rendered', () => {
  const { engine, clock, ports, surface } = shown();
  surface.returnTo.mockReturnValueOnce(false).mockReturnValueOnce(true);
  const place = { rowId: 'a', path: [0], share: 0.5 };
  engine.returnTo(place);
  expect(engine.readerPlace()).toBe(place);
  clock.pass(1000);
  expect(surface.returnTo.mock.calls).toEqual([[place], [place]]);
  expect(ports.highlight).not.toHaveBeenCalled();
});

// The three reads build on each other. A place is remembered; `undefined` leaves the remembered
// one in force; `null` drops it, so that the resize moves nothing.
test('another width brings the reader back to the row that they read, but not out of a request below the rows', () => {
  const { engine, clock, surface, scroll } = shown();
  const place = { rowId: 'a', path: [], share: 0.5 };
  const read = (seen: ReaderPlace | null | undefined) => {
    surface.readerPlace.mockReturnValue(seen);
    scroll(1000);
    clock.pass(1000);
    // Only calls that the resize itself causes are to count.
    surface.showPlace.mockClear();
    engine.resized(600);
    return surface.showPlace.mock.calls;
  };
  expect(read(place)).toEqual([[place]]);
  expect(read(undefined)).toEqual([[place]]);
  expect(read(null)).toEqual([]);
});

// The list follows its end only for the first `readOn`, so `leaveTail` stays at one call. Each
// plain `readOn` checks 200 ms later whether the end is near; with `true` that check is left out.
test('what is unfolded at the end is read from its start, and the end followed again when it is near', () => {
  const { engine, clock, surface } = shown();
  surface.isFollowing.mockReturnValueOnce(true);
  engine.readOn();
  expect([surface.leaveTail.mock.calls.length, surface.followIfNearTail.mock.calls.length]).toEqual([1, 0]);
  clock.pass(200);
  expect(surface.followIfNearTail).toHaveBeenCalledOnce();
  engine.readOn();
  clock.pass(200);
  expect([surface.leaveTail.mock.calls.length, surface.followIfNearTail.mock.calls.length]).toEqual([1, 2]);
  // An editor that is opened near the end stays where it is.
  engine.readOn(true);
  clock.pass(200);
  expect(surface.followIfNearTail).toHaveBeenCalledTimes(2);
});

// The first attempt has run before the restore, and no other follows within a second. The latest
// page is requested even though the transcript has no newer messages, which `jumpToLatest` would
// not do.
test('a tail restore ends a jump that is under way', () => {
  const { engine, clock, ports, surface } = shown();
  engine.jumpToRow('a');
  clock.pass(0);
  engine.restoreTail();
  clock.pass(1000);
  expect(surface.scrollToRow).toHaveBeenCalledOnce();
  expect(ports.highlight).toHaveBeenLastCalledWith(null);
  expect(ports.loadLatestMessages).toHaveBeenCalledWith('s1');
});
