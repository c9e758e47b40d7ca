import { describe, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { NativeScrollDriver } from './nativeScrollDriver';

/** A list of 500 px over ten rows of 200 px, at its end. */
function opened({ settled = true } = {}) {
  const clock = manualClock();
  const driver = new NativeScrollDriver(true, clock);
  const writes: number[] = [];
  let contentHeight = 2000;
  const metrics = (offsetY: number) => ({ offsetY, contentHeight, viewportHeight: 500 });
  driver.attach({ scrollToOffset: ({ offset }) => void writes.push(offset), scrollToEnd: () => {} });
  driver.viewportResized(500);
  driver.contentResized(contentHeight);
  for (let row = 0; row < 10; row++) driver.cellLaidOut({ key: `row${row}`, top: row * 200, height: 200 });
  expect(writes.splice(0)).toEqual([1500]);
  if (settled) clock.pass(5000);
  return {
    driver,
    clock,
    writes,
    scroll: (offsetY: number) => driver.scrolled(metrics(offsetY)),
    endDrag: (offsetY: number) => driver.dragEnded(metrics(offsetY)),
    resize: (height: number) => {
      contentHeight = height;
      driver.contentResized(height);
    },
    askForOlderPage: () => {
      let publish = (_hasChanged: boolean) => {};
      const kept = driver.keepPlaceDuring(
        (beforePublish) =>
          new Promise((resolve) => {
            publish = (hasChanged) => {
              beforePublish();
              resolve(hasChanged);
            };
          }),
      );
      return (hasChanged = true) => {
        publish(hasChanged);
        return kept;
      };
    },
  };
}

describe('following', () => {
  test('each growth pins once, unless the end is still within 2 px', () => {
    const { driver, resize, writes } = opened();
    for (const height of [2002, 2030, 2060]) resize(height);
    driver.viewportResized(500);
    expect(writes).toEqual([1530, 1560]);
  });

  test.each([
    ['up from the end', [1490], false],
    ['up and down to 65 px from the end', [1000, 1435], false],
    ['up and down to 64 px from the end', [1000, 1436], true],
    ['up by no more than 2 px', [1498], true],
  ])('after a scroll %s', (_how, offsets, following) => {
    const { driver, scroll } = opened();
    for (const offset of offsets) scroll(offset);
    expect(driver.isFollowing()).toBe(following);
  });

  test.each([
    [1000, true],
    [2000, false],
  ])('a scroll 6 px above a write, %i ms after it, is an echo: %s', (laterMs, isEcho) => {
    const { driver, clock, resize, scroll } = opened();
    resize(2100);
    clock.pass(laterMs);
    scroll(1594);
    expect(driver.isFollowing()).toBe(isEcho);
  });

  test('nothing is written under a finger or during momentum, and the end is followed again after them', () => {
    const { driver, clock, resize, endDrag, writes } = opened();
    driver.dragBegan();
    resize(2100);
    endDrag(1500);
    expect(writes).toEqual([]);
    clock.pass(0);
    expect(writes).toEqual([1600]);

    driver.dragBegan();
    endDrag(1600);
    driver.momentumBegan();
    clock.pass(0);
    resize(2200);
    expect(writes).toEqual([1600]);
    driver.momentumEnded();
    expect(writes).toEqual([1600, 1700]);
  });

  test('content that shrinks away under a reader brings them back to its end', () => {
    const { resize, scroll, writes } = opened();
    scroll(1000);
    resize(1200);
    expect(writes).toEqual([700]);
  });

  test('after opening it insists on the end while rows keep coming, but for no more than four seconds', () => {
    const { driver, clock, resize, scroll } = opened({ settled: false });
    const followsAfterGrowth = [1, 2, 3, 4, 5].map((second) => {
      clock.pass(950);
      resize(2000 + second * 100);
      scroll(100);
      return driver.isFollowing();
    });
    expect(followsAfterGrowth).toEqual([true, true, true, true, false]);
  });

  test('a jump to a message right after opening is not thrown back to the end', () => {
    const { driver, resize, scroll, writes } = opened({ settled: false });
    driver.leaveTail();
    scroll(300);
    resize(2100);
    expect([driver.isFollowing(), writes]).toEqual([false, []]);
  });
});

describe('an older page', () => {
  test('moves the offset by as much as the first row on screen that is still there', async () => {
    const { driver, scroll, resize, askForOlderPage, writes } = opened();
    scroll(250);
    await askForOlderPage()();
    // Newer rows were removed, so that the growth says nothing. The first row is above the screen, the second was merged away.
    resize(2500);
    driver.cellLaidOut({ key: 'row0', top: 900, height: 200 });
    driver.cellLaidOut({ key: 'row2', top: 1600, height: 200 });
    driver.cellLaidOut({ key: 'row3', top: 1800, height: 200 });
    expect(writes).toEqual([1450]);
  });

  test('measures a cell that reports no layout', async () => {
    const { driver, scroll, resize, askForOlderPage, writes } = opened();
    driver.registerCell('row1', { measure: (answer) => answer(0, 1200, 0, 200) });
    scroll(250);
    await askForOlderPage()();
    resize(3000);
    expect(writes).toEqual([1250]);
  });

  test('that comes under a finger moves the list when the finger has left', async () => {
    const { driver, clock, scroll, resize, endDrag, askForOlderPage, writes } = opened();
    driver.dragBegan();
    scroll(100);
    await askForOlderPage()();
    resize(3000);
    driver.cellLaidOut({ key: 'row0', top: 1000, height: 200 });
    endDrag(40);
    expect(writes).toEqual([]);
    clock.pass(0);
    expect(writes).toEqual([1040]);
  });

  test('that changed nothing leaves no anchors behind', async () => {
    const { driver, scroll, askForOlderPage, writes } = opened();
    scroll(100);
    await askForOlderPage()(false);
    driver.cellLaidOut({ key: 'row0', top: 50, height: 200 });
    expect(writes).toEqual([]);
  });

  test('that comes after the reader went back to the end does not stop the following', async () => {
    const { scroll, resize, askForOlderPage, writes } = opened();
    scroll(100);
    const publish = askForOlderPage();
    scroll(1500);
    await publish();
    resize(3000);
    expect(writes).toEqual([2500]);
  });
});

test('after a rotation the list returns to the text that was read, until the reader scrolls', () => {
  const { driver, resize, scroll, writes } = opened();
  scroll(700);
  const place = driver.readerPlace();
  expect(place).toEqual({ rowId: 'row4', path: [], share: 0.25 });
  if (place) driver.showPlace(place);
  resize(3000);
  driver.cellLaidOut({ key: 'row4', top: 1200, height: 300 });
  expect(writes).toEqual([1125]);
  driver.dragBegan();
  driver.cellLaidOut({ key: 'row4', top: 1300, height: 300 });
  expect(writes).toEqual([1125]);
});
