/**
 * A scrolled list that may have hundreds of rows, of which more are mounted as the user scrolls down. It is small enough
 * for the first load; `VirtualList` also unmounts rows, and is for thousands.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';

const ROWS_AT_ONCE = 30;
/** How much is mounted below the upper edge of the list, in heights of the list. */
const HEIGHTS_AHEAD = 4;

export function ScrolledRows<Row>({
  rows,
  renderRow,
  header,
  footer,
  ...scrollProps
}: Omit<ScrollViewProps, 'children'> & {
  rows: readonly Row[];
  /** Returns an element with a key. */
  renderRow: (row: Row) => ReactNode;
  header: ReactNode;
  footer?: ReactNode;
}) {
  const [count, setCount] = useState(ROWS_AT_ONCE);
  // Further rows may be added without a scroll.
  const countMax = rows.length + ROWS_AT_ONCE;
  // Rows that a search hides for a moment would otherwise all come back at once.
  if (count > countMax) setCount(countMax);

  const area = useRef({ offset: 0, height: 0, contentHeight: 0 });
  const fill = (change: Partial<typeof area.current>) => {
    const { offset, height, contentHeight } = Object.assign(area.current, change);
    if (contentHeight - offset < HEIGHTS_AHEAD * height) setCount(Math.min(count + ROWS_AT_ONCE, countMax));
  };
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={100}
      onLayout={({ nativeEvent }) => fill({ height: nativeEvent.layout.height })}
      onContentSizeChange={(_, contentHeight) => fill({ contentHeight })}
      onScroll={({ nativeEvent }) => fill({ offset: nativeEvent.contentOffset.y })}
      {...scrollProps}
    >
      <View>{header}</View>
      {rows.slice(0, count).map(renderRow)}
      {count >= rows.length && <View>{footer}</View>}
    </ScrollView>
  );
}
