/**
 * A list of thousands of rows, of which only those near the viewport are mounted. Its library is large, so
 * nothing in the first load may import it.
 */
import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ReactElement, ReactNode, Ref } from 'react';
import { Platform, type RefreshControlProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

export type { LegendListRef as VirtualListHandle };

export type VirtualListProps<Row> = {
  ref?: Ref<LegendListRef>;
  /** A grouped list is flat too: each heading is a row of another kind. */
  rows: readonly Row[];
  /** Returns a key that is unique within the list. */
  keyOf: (row: Row) => string;
  /** Returns the kind of a row. Rows of one kind have about the same height. */
  kindOf?: (row: Row) => string;
  /** A row is unmounted when it scrolls away, so keep its lasting state outside it. */
  renderRow: (row: Row, index: number) => ReactNode;
  /** A guess, in points. The list measures its rows. */
  estimatedRowHeight: number;
  /** The index of the row at which the list opens. */
  firstRow?: number;
  /**
   * Header and footer scroll with the rows. The list is the page's scroll view: inside another one it needs
   * `maxHeight`.
   */
  header?: ReactElement;
  footer?: ReactElement;
  /** Shown between header and footer while there are no rows. */
  empty?: ReactElement;
  /** Makes the list as high as its rows, but no higher than this. Without it, the list fills its parent. */
  maxHeight?: number;
  /** From `usePullToRefresh`. */
  refreshControl?: ReactElement<RefreshControlProps>;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

// These are plain objects: in a browser the library passes them to the DOM, which can't read the style
// runtime's styles. Without a width, a list stays as narrow as its parent was for a moment during a change of
// the window's size.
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
  firstRow,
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
        // The library renders a row again only when its item or this value changes. It would otherwise miss
        // other changes, such as a busy mark.
        extraData={renderRow}
        // A recycled row would carry its state over to another item.
        recycleItems={false}
        estimatedItemSize={estimatedRowHeight}
        initialScrollIndex={firstRow}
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
