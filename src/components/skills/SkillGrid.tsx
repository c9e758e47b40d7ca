/** A named group of cards, two to a row where there is room. */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Below this width of the screen, in points, half a row would cut the names off. */
const TWO_TO_A_ROW_MIN_WIDTH = 720;

export function SkillGroupLabel({ children }: { children: ReactNode }) {
  return (
    <Text role="heading" style={styles.label}>
      {children}
    </Text>
  );
}

export function SkillGrid({ children }: { children: ReactNode }) {
  const { width } = useContentWidth();
  return (
    <View style={styles.grid}>
      {Children.map(children, (card) => (
        <View style={width < TWO_TO_A_ROW_MIN_WIDTH ? styles.line : styles.half}>{card}</View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: ui.space[3] },
  half: { width: '48.5%' },
  line: { width: '100%' },
}));
