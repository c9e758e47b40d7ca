/** The tabs of the detail panel: a segmented control that scrolls if it doesn't fit. */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { ui } from '@/theme/sizeTokens';
import { DETAIL_SECTION_LABEL, type DetailSection } from './detailSections';

export function TabBar({
  sections,
  current,
  onChange,
}: {
  sections: readonly DetailSection[];
  current: DetailSection;
  onChange: (section: DetailSection) => void;
}) {
  const scroller = useRef<ScrollView>(null);
  const [barWidth, setBarWidth] = useState(0);
  const [contentWidth, setContentWidth] = useState(0);

  // An estimate is enough, since all tabs are about equally wide.
  const middle = ((sections.indexOf(current) + 0.5) / sections.length) * contentWidth;
  const target = Math.max(0, middle - barWidth / 2);
  useEffect(() => {
    if (barWidth > 0 && contentWidth > barWidth) scroller.current?.scrollTo({ x: target, animated: true });
  }, [target, barWidth, contentWidth]);

  return (
    <ScrollView
      ref={scroller}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => setBarWidth(nativeEvent.layout.width)}
      onContentSizeChange={setContentWidth}
      style={styles.bar}
      contentContainerStyle={styles.content}
    >
      <View style={styles.tabs}>
        <SegmentedTabs
          items={sections.map((key) => ({ key, label: DETAIL_SECTION_LABEL[key] }))}
          active={current}
          onChange={onChange}
          equalWidth
          wholeLabels
          testIdPrefix="detail-tab"
        />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  bar: { flexGrow: 0, flexShrink: 0 },
  tabs: { flexGrow: 1 },
  content: { flexGrow: 1, paddingHorizontal: ui.space[3], paddingBottom: ui.space[3] },
});
