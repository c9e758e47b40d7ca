/** Scrolls the chat's rows in a document: in a browser and in the desktop host. */
import { use, useCallback, useEffect, useImperativeHandle, useLayoutEffect, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { ShownGeneration } from '../live/WhenSettled';
import { findWords, markWords, scrollSideways } from '../scroll/foundWords';
import { keepTypedRowInSight } from '../scroll/keepTypedRowInSight';
import { readerPlaceIn, scrollToPlace } from '../scroll/readerPlace';
import { ALL_ROWS, sliceRenderTail } from '../scroll/renderWindow';
import { isNearTail, tailDistancePx } from '../scroll/tailMetrics';
import { useOverlayScrollbarWhileScrolling } from '../scroll/useOverlayScrollbarWhileScrolling';
import { useStickToBottom } from '../scroll/useStickToBottom';
import { closeSelectionOnDrag } from '../selection/closeSelectionOnDrag';
import { PlaceKeeper, rowOf, rowTopOnScreen } from './PlaceKeeper';
import {
  type ChatScrollerProps,
  JUMP_VIEW_POSITION,
  SCROLL_EVENT_INTERVAL_MS,
  START_REACHED_VIEWPORTS,
} from './scrollSurface';
import { useRenderCount } from './useRenderCount';

const CELL = { display: 'flex', flexDirection: 'column' } as const;

export function ChatScroller({
  ref,
  rows,
  renderRow,
  header,
  footer,
  startsAtTail,
  startPlace,
  isUnderGlass,
  coveredTop,
  onMoved,
  onStartReached,
}: ChatScrollerProps) {
  const stick = useStickToBottom(startsAtTail);
  const [element, setElement] = useState<HTMLElement | null>(null);
  const { renderCount, renderAll } = useRenderCount(element, rows, startPlace?.rowId);
  useLayoutEffect(() => {
    if (element && startPlace) scrollToPlace(element, startPlace);
  }, [element, startPlace]);

  // Memoised by hand: both are dependencies of effects, which must not run again after each render.
  const isFollowing = useCallback(() => stick.isFollowing(), [stick]);
  const attach = useCallback(
    (view: ScrollView | null) => {
      const scrolling = view instanceof HTMLElement ? view : null;
      stick.attach(scrolling);
      setElement(scrolling);
    },
    [stick],
  );
  useOverlayScrollbarWhileScrolling(element, isUnderGlass, isFollowing);
  useEffect(() => (element ? closeSelectionOnDrag(element) : undefined), [element]);
  useEffect(() => (element ? keepTypedRowInSight(element, stick) : undefined), [element, stick]);

  const showAt = (top: number, animated: boolean) => {
    if (!element) return;
    // Rows that rendered since the list left its end may have brought it back there.
    stick.releaseFollowing();
    const place = element.getBoundingClientRect().top + JUMP_VIEW_POSITION * element.clientHeight;
    element.scrollBy({ top: top - place, behavior: animated ? 'smooth' : 'auto' });
  };

  useImperativeHandle(ref, () => ({
    isFollowing,
    scrollToTail: (animated) => stick.scrollToBottom(animated ? 'smooth' : 'auto'),
    leaveTail: () => {
      stick.releaseFollowing();
      renderAll();
    },
    followIfNearTail: () => {
      if (element && isNearTail(tailDistancePx(element))) stick.scrollToBottom();
    },
    scrollToLast: (heightPx) => {
      if (!element || heightPx <= element.clientHeight) return false;
      stick.releaseFollowing();
      element.scrollTop = element.scrollHeight - heightPx;
      return true;
    },
    isLowerThan: (heightPx) => !!element && element.clientHeight < heightPx,
    scrollToRow: (rowId, animated) => {
      const top = element && rowTopOnScreen(element, rowId);
      if (top !== null) showAt(top, animated);
    },
    scrollToWords: (rowId, { words }, animated) => {
      const row = element && rowOf(element, rowId);
      if (!row) return;
      const range = findWords(row, words);
      if (range) {
        scrollSideways(range, element);
        markWords(range);
      }
      showAt((range ?? row).getBoundingClientRect().top, animated);
    },
    // `PlaceKeeper` handles every change of the rows.
    keepPlaceDuring: async (load) => void (await load(() => {})),
    // A screen beneath another one has no height.
    readerPlace: (width) =>
      element?.clientHeight && Math.abs(element.offsetWidth - width) < 1 ? readerPlaceIn(element) : undefined,
    showPlace: (place) => {
      // Where the browser lacks scroll anchoring, `PlaceKeeper` keeps the place through a change of width.
      if (!element?.clientHeight || !CSS.supports('overflow-anchor', 'auto')) return;
      stick.releaseFollowing();
      scrollToPlace(element, place);
    },
    returnTo: (place) => {
      stick.releaseFollowing();
      return !!element?.clientHeight && scrollToPlace(element, place);
    },
  }));

  const reportScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const offsetY = nativeEvent.contentOffset.y;
    const viewportHeight = nativeEvent.layoutMeasurement.height;
    // React handles the event before the element's own listeners do.
    stick.judgeScroll();
    onMoved({ offsetY, viewportHeight, contentHeight: nativeEvent.contentSize.height });
    if (renderCount === ALL_ROWS && offsetY <= START_REACHED_VIEWPORTS * viewportHeight) onStartReached();
  };

  const reportGrowth = () => {
    // The scroll view has measured between two frames. After a text got shorter, this has also reduced the offset.
    stick.contentChanged();
    if (!element || stick.isFollowing()) return;
    const { scrollTop, scrollHeight, clientHeight } = element;
    onMoved({ offsetY: scrollTop, contentHeight: scrollHeight, viewportHeight: clientHeight });
  };

  return (
    <ScrollView
      ref={attach}
      testID="chat-list"
      style={[styles.list, styles.keepsFocusInSight(coveredTop)]}
      scrollEventThrottle={SCROLL_EVENT_INTERVAL_MS}
      onScroll={reportScroll}
      onContentSizeChange={reportGrowth}
    >
      <PlaceKeeper element={element} stick={stick} streamGeneration={use(ShownGeneration)}>
        {header}
        {sliceRenderTail(rows, renderCount).map((row) => (
          <div key={row.id} data-anchor-key={row.id} style={CELL}>
            {renderRow(row)}
          </div>
        ))}
        {footer}
      </PlaceKeeper>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, _web: { overscrollBehaviorY: 'contain' } },
  /** Otherwise the browser scrolls a focused control to the very edge, under the header or the button to the end. */
  keepsFocusInSight: (coveredTop: number) => ({
    _web: { scrollPaddingTop: coveredTop + ui.space[2], scrollPaddingBottom: ui.control.default },
  }),
});
