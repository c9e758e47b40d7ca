import { Pressable, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from './Text';
import { useChoiceKeys } from './useChoiceKeys';

type SegmentedTab<Key extends string = string> = { key: Key; label: string; count?: number };

export type SegmentedTabsProps<Key extends string> = {
  items: readonly SegmentedTab<Key>[];
  active?: Key;
  /** Also called when the active tab is pressed. */
  onChange: (key: Key) => void;
  testIdPrefix?: string;
  equalWidth?: boolean;
  /** Cuts no label: the tabs share only what is left of the width. Use it for a row that can scroll. */
  wholeLabels?: boolean;
};

const TRACK_PADDING = ui.space[1];

/** A row of tabs in pill shape, the active one raised. It is one tab stop, and the arrow keys move within it. */
export function SegmentedTabs<Key extends string>({
  items,
  active,
  onChange,
  testIdPrefix,
  equalWidth = false,
  wholeLabels = false,
}: SegmentedTabsProps<Key>) {
  const { shadow } = useUnistyles().theme.colors;
  const chosen = items.findIndex(({ key }) => key === active);
  const keysOf = useChoiceKeys(items.length, chosen, (index) => {
    const item = items[index];
    if (item) onChange(item.key);
  });

  return (
    <View style={styles.place}>
      <View
        style={[styles.track, wholeLabels ? styles.whole : equalWidth && styles.equal]}
        accessibilityRole="tablist"
      >
        {items.map(({ key, label, count }, index) => {
          const selected = key === active;
          return (
            <Pressable
              key={key}
              {...keysOf(index)}
              accessibilityRole="tab"
              aria-selected={selected}
              hitSlop={TRACK_PADDING}
              onPress={() => onChange(key)}
              style={[
                styles.tab,
                equalWidth && (wholeLabels ? styles.equalIfWhole : styles.equal),
                wholeLabels && [styles.whole, styles.closeTab],
                selected && [styles.selectedTab, { shadowColor: shadow.color }],
              ]}
              testID={testIdPrefix && `${testIdPrefix}-${key}`}
            >
              <Text
                // On phones, a single line would cut the names of regions within a word.
                numberOfLines={equalWidth && !wholeLabels ? 2 : 1}
                style={[styles.label, selected && styles.selectedLabel]}
              >
                {count === undefined ? label : `${label} (${count})`}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/** Tabs that can scroll, for when a narrow phone has no room for all labels. */
export function ScrollingTabs<Key extends string>(props: SegmentedTabsProps<Key>) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.scroller}
      contentContainerStyle={styles.scrolled}
    >
      <View style={styles.scrolled}>
        <SegmentedTabs {...props} wholeLabels />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  scroller: { flexGrow: 0, flexShrink: 1 },
  scrolled: { flexGrow: 1 },
  // The track is as wide as its tabs, also where a column would stretch it.
  place: { flexDirection: 'row' },
  track: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    padding: TRACK_PADDING,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  tab: {
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.pill,
  },
  equal: { flex: 1 },
  whole: { flexGrow: 1, flexShrink: 0 },
  // Phones lack "max-content". Their tabs differ by the widths of the labels.
  equalIfWhole: { _web: { flexBasis: 0, minWidth: 'max-content' } },
  closeTab: { paddingHorizontal: ui.space[2] },
  selectedTab: {
    backgroundColor: theme.colors.surface,
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.15,
    shadowRadius: 2,
    elevation: 1,
  },
  label: { ...ui.type.label, textAlign: 'center', color: theme.colors.textSecondary },
  selectedLabel: { ...semiBoldText(), color: theme.colors.text },
}));
