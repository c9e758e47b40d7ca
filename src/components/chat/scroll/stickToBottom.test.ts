import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { type ScrollingElement, StickToBottom } from './stickToBottom';

function attached(following = true) {
  const clock = manualClock();
  const seen = { frames: 0, watchers: 0 };
  let listeners = { scrolled() {}, resized() {}, changed() {} };
  const stick = new StickToBottom<ScrollingElement>(
    {
      now: clock.now,
      nextFrame: (run) => {
        seen.frames += 1;
        return clock.after(16, run);
      },
      watch: (_element, given) => {
        listeners = given;
        seen.watchers += 1;
        return () => void seen.watchers--;
      },
    },
    following,
  );
  const element = {
    scrollTop: 0,
    scrollHeight: 2000,
    clientHeight: 500,
    style: { overflowAnchor: '' },
    scrollBy() {},
  };
  stick.attach(element);
  const resize = (scrollHeight: number) => {
    Object.assign(element, { scrollHeight, scrollTop: Math.min(element.scrollTop, scrollHeight - 500) });
    listeners.resized();
  };
  const scroll = (scrollTop = element.scrollTop) => {
    element.scrollTop = scrollTop;
    listeners.scrolled();
  };
  return { stick, element, clock, seen, resize, scroll };
}

test('it follows growth, lets the reader go, and follows again when they come down near the end', () => {
  const { element, resize, scroll } = attached();
  resize(2100);
  expect([element.scrollTop, element.style.overflowAnchor]).toEqual([1600, 'none']);
  scroll(1590);
  resize(2200);
  expect([element.scrollTop, element.style.overflowAnchor]).toEqual([1590, 'auto']);
  scroll(1635);
  resize(2200);
  expect(element.scrollTop).toBe(1635);
  scroll(1636);
  resize(2300);
  expect(element.scrollTop).toBe(1800);
});

test('a small step up that was judged early is not taken back by its late event', () => {
  const { stick, element, scroll } = attached();
  element.scrollTop -= 20;
  stick.contentChanged();
  scroll();
  expect(stick.isFollowing()).toBe(false);
});

test.each(['a change', 'a frame'])(
  'content that shrinks at %s and grows again before the scroll event is still followed',
  (when) => {
    const { stick, element, clock, scroll } = attached();
    Object.assign(element, { scrollHeight: 1200, scrollTop: 700 });
    if (when === 'a change') stick.contentChanged();
    else clock.pass(16);
    element.scrollHeight = 2400;
    scroll();
    expect(stick.isFollowing()).toBe(true);
  },
);

test('a placeholder that a taller form replaces at once is followed to the end of the form', () => {
  const { stick, element, scroll } = attached();
  Object.assign(element, { scrollHeight: 2500, scrollTop: 1400 });
  stick.contentChanged();
  scroll();
  expect([stick.isFollowing(), element.scrollTop]).toEqual([true, 2000]);
});

test('a list that gets taller as a sent message joins it goes on following', () => {
  const { stick, element } = attached();
  Object.assign(element, { clientHeight: 552, scrollTop: 1448, scrollHeight: 2100 });
  stick.contentChanged();
  expect(element.scrollTop).toBe(1548);
});

test('content that shrinks and grows again and again is followed, but a list that undoes the pins is left alone', () => {
  const { element, resize } = attached();
  for (let round = 0; round < 5; round++) {
    resize(2100);
    expect(element.scrollTop).toBe(1600);
    resize(2000);
  }
  for (let round = 0; round < 5; round++) {
    element.scrollHeight = 2100;
    element.scrollTop = 1500;
    resize(2100);
  }
  expect(element.scrollTop).toBe(1500);
});

test('frames catch growth that no observer reported, and end after a quiet second', () => {
  const { element, clock, seen } = attached();
  clock.pass(900);
  element.scrollHeight = 3000;
  clock.pass(1100);
  expect(element.scrollTop).toBe(2500);
  const { frames } = seen;
  clock.pass(5000);
  expect(seen.frames).toBe(frames);
});

test('a list that opens for a jump stays put until it is sent to the end, and lets go of its element', () => {
  const { stick, element, seen, resize } = attached(false);
  resize(3000);
  expect(element.scrollTop).toBe(0);
  stick.scrollToBottom();
  expect(element.scrollTop).toBe(2500);
  stick.attach(element);
  stick.attach(null);
  expect(seen.watchers).toBe(0);
});
