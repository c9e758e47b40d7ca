/** A list of thousands, of which only the rows near the viewport are mounted. Its library is large: nothing in the first load imports it. */
import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ReactElement, ReactNode, Ref } from 'react';
import { Platform, type RefreshControlProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

export type { LegendListRef as VirtualListHandle };

export type VirtualListProps<Row> = {
  ref?: Ref<LegendListRef>;
  /** A grouped list is flat too: each heading is a row of another kind. */
  rows: readonly Row[];
  /** Unique within the list. */
  keyOf: (row: Row) => string;
  /** Rows of one kind have about the same height. */
  kindOf?: (row: Row) => string;
  /** A row is unmounted when it scrolls away, so whatever must last is kept outside it. */
  renderRow: (row: Row, index: number) => ReactNode;
  /** A guess, in points; the rows are measured. */
  estimatedRowHeight: number;
  /** These scroll with the rows. The list is the page's scroll view: inside another one it needs `maxHeight`. */
  header?: ReactElement;
  footer?: ReactElement;
  /** Stands between them while there are no rows. */
  empty?: ReactElement;
  /** Makes the list as high as its rows, up to this. Without it the list fills its parent. */
  maxHeight?: number;
  /** From `usePullToRefresh`. */
  refreshControl?: ReactElement<RefreshControlProps>;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

// Plain objects: in a browser the library hands them to the DOM, where the style runtime's styles mean nothing.
// Without a width, the library keeps a list as narrow as its parent was for a moment, while the window changed.
const WIDTH = { width: '100%' } as const;
const FILLING = { ...WIDTH, flex: 1, minHeight: 0 };
// In a browser these would become attributes of the element.
const PHONE_PROPS =
  Platform.OS === 'web'
    ? null
    : ({ keyboardShouldPersistTaps: 'handled', nestedScrollEnabled: true } as const);

export function VirtualList<Row>({
  ref,
  rows,
  keyOf,
  kindOf,
  renderRow,
  estimatedRowHeight,
  header,
  footer,
  empty,
  maxHeight,
  refreshControl,
  style,
  testID,
}: VirtualListProps<Row>) {
  return (
    <View style={[maxHeight === undefined && styles.filling, style]} testID={testID}>
      <LegendList
        ref={ref}
        data={rows}
        keyExtractor={keyOf}
        getItemType={kindOf}
        renderItem={({ item, index }) => renderRow(item, index)}
        // The library renders a row again only when its item or this value changes; a busy mark would never show.
        extraData={renderRow}
        // A recycled row would carry its state over to another item.
        recycleItems={false}
        estimatedItemSize={estimatedRowHeight}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        ListEmptyComponent={empty}
        refreshControl={refreshControl}
        {...PHONE_PROPS}
        style={maxHeight === undefined ? FILLING : { ...WIDTH, maxHeight }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  filling: { flex: 1, minHeight: 0 },
});
