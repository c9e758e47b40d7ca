/** Scrolls the chat's rows on a phone. */
import { createContext, use, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import {
  type CellRendererProps,
  FlatList,
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  View,
  type ViewToken,
} from 'react-native';
import {
  CHAT_LIST_DISABLE_VIRTUALIZATION,
  CHAT_LIST_NATIVE_MAX_RENDER_BATCH,
  CHAT_LIST_NATIVE_WINDOW_SIZE,
} from '@/sync/transcript/transcriptLimits';
import type { CompleteMetrics } from '../scroll/scrollMetrics';
import { closeMessageSelection } from '../selection/messageSelectionStore';
import type { ChatRow } from './chatRows';
import { NativeScrollDriver } from './nativeScrollDriver';
import {
  type ChatScrollerProps,
  JUMP_VIEW_POSITION,
  SCROLL_EVENT_INTERVAL_MS,
  START_REACHED_VIEWPORTS,
} from './scrollSurface';

const BATCH_INTERVAL_MS = 50;
const VIEWABILITY = { itemVisiblePercentThreshold: 1, minimumViewTime: 0 };

const AnchorCellContext = createContext<NativeScrollDriver | null>(null);

export function ChatScroller({
  ref,
  rows,
  renderRow,
  header,
  footer,
  startsAtTail,
  onMoved,
  onStartReached,
  onRowsSeen,
}: ChatScrollerProps) {
  const list = useRef<FlatList<ChatRow>>(null);
  const [driver] = useState(() => new NativeScrollDriver(startsAtTail));
  // `FlatList` throws when this callback changes.
  const [reportSeen] = useState(
    () =>
      ({ viewableItems }: { viewableItems: ViewToken<ChatRow>[] }) =>
        onRowsSeen(viewableItems.map(({ key }) => key)),
  );

  useLayoutEffect(() => {
    driver.attach(list.current);
    return () => driver.attach(null);
  }, [driver]);

  const showInRow = (rowId: string, share: number, animated: boolean) => {
    const index = rows.findIndex(({ id }) => id === rowId);
    if (index < 0) return;
    driver.leaveTail();
    // Not `viewPosition`, which puts the start of a row that is taller than the screen out of sight.
    const place = JUMP_VIEW_POSITION * (driver.measured()?.viewportHeight ?? 0);
    list.current?.scrollToIndex({ index, animated, viewOffset: place - share * driver.rowHeight(rowId) });
  };

  useImperativeHandle(ref, () => ({
    isFollowing: () => driver.isFollowing(),
    scrollToTail: (animated) => driver.scrollToTail(animated),
    leaveTail: () => driver.leaveTail(),
    followIfNearTail: () => driver.followIfNearTail(),
    scrollToLast: (heightPx) => {
      const metrics = driver.measured();
      if (!metrics || heightPx <= metrics.viewportHeight) return false;
      driver.leaveTail();
      list.current?.scrollToOffset({ offset: metrics.contentHeight - heightPx, animated: false });
      return true;
    },
    isLowerThan: (heightPx) => (driver.measured()?.viewportHeight ?? heightPx) < heightPx,
    scrollToRow: (rowId, animated) => showInRow(rowId, 0, animated),
    scrollToWords: (rowId, { share }, animated) => showInRow(rowId, share, animated),
    keepPlaceDuring: (load) => driver.keepPlaceDuring(load),
    readerPlace: () => driver.readerPlace(),
    showPlace: (place) => driver.showPlace(place),
    returnTo: (place) => {
      driver.showPlace(place);
      return true;
    },
  }));

  return (
    <AnchorCellContext value={driver}>
      <FlatList
        ref={list}
        testID="chat-list"
        data={rows}
        keyExtractor={keyOf}
        renderItem={({ item }) => renderRow(item)}
        CellRendererComponent={AnchorCell}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        disableVirtualization={CHAT_LIST_DISABLE_VIRTUALIZATION}
        // All at once: batches begin with the oldest rows, so the newest would appear last, and the rows
        // being read would vanish for a moment when an older page is put in front of them.
        initialNumToRender={rows.length}
        maxToRenderPerBatch={CHAT_LIST_NATIVE_MAX_RENDER_BATCH}
        updateCellsBatchingPeriod={BATCH_INTERVAL_MS}
        windowSize={CHAT_LIST_NATIVE_WINDOW_SIZE}
        removeClippedSubviews
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="none"
        viewabilityConfig={VIEWABILITY}
        onViewableItemsChanged={reportSeen}
        onStartReachedThreshold={START_REACHED_VIEWPORTS}
        onStartReached={onStartReached}
        scrollEventThrottle={SCROLL_EVENT_INTERVAL_MS}
        onScroll={(event) => {
          const metrics = metricsOf(event);
          driver.scrolled(metrics);
          onMoved(metrics);
        }}
        onContentSizeChange={(_width, height) => {
          driver.contentResized(height);
          const metrics = driver.measured();
          if (metrics && !driver.isFollowing()) onMoved(metrics);
        }}
        onLayout={({ nativeEvent }) => driver.viewportResized(nativeEvent.layout.height)}
        onScrollBeginDrag={() => {
          closeMessageSelection();
          driver.dragBegan();
        }}
        onScrollEndDrag={(event) => driver.dragEnded(metricsOf(event))}
        onMomentumScrollBegin={() => driver.momentumBegan()}
        onMomentumScrollEnd={() => driver.momentumEnded()}
        // The row is not laid out yet: the jump's next attempt finds it from nearby.
        onScrollToIndexFailed={({ index, averageItemLength }) =>
          list.current?.scrollToOffset({ offset: Math.max(0, averageItemLength * index), animated: false })
        }
      />
    </AnchorCellContext>
  );
}

function AnchorCell({ cellKey, onLayout, style, children }: CellRendererProps<ChatRow>) {
  const driver = use(AnchorCellContext);
  const view = useRef<View>(null);
  useLayoutEffect(
    () => (view.current ? driver?.registerCell(cellKey, view.current) : undefined),
    [driver, cellKey],
  );
  const reportLayout = (event: LayoutChangeEvent) => {
    onLayout?.(event);
    const { y, height } = event.nativeEvent.layout;
    driver?.cellLaidOut({ key: cellKey, top: y, height });
  };
  return (
    <View ref={view} style={style} onLayout={reportLayout}>
      {children}
    </View>
  );
}

function keyOf(row: ChatRow): string {
  return row.id;
}

function metricsOf({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): CompleteMetrics {
  return {
    offsetY: nativeEvent.contentOffset.y,
    contentHeight: nativeEvent.contentSize.height,
    viewportHeight: nativeEvent.layoutMeasurement.height,
  };
}
