/** A part of the details under its heading. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PillBadge } from '@/components/ui/PillBadge';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function PluginSection({
  title,
  count,
  children,
  testID,
}: {
  title: string;
  /** How many things it lists. */
  count?: number;
  children: ReactNode;
  testID?: string;
}) {
  return (
    <View style={styles.section} testID={testID}>
      <View style={styles.heading}>
        <Text accessibilityRole="header" aria-level={2} style={styles.title}>
          {title}
        </Text>
        {count !== undefined && <PillBadge label={`${count}`} />}
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: ui.space[2] },
  heading: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
}));

/** What came of the last action in a section. Screen readers announce it. */
export function SectionResult({ isDone, text, testID }: { isDone: boolean; text: string; testID: string }) {
  return (
    <Text
      accessibilityLiveRegion="polite"
      style={[pluginSectionStyles.note, isDone ? pluginSectionStyles.success : pluginSectionStyles.error]}
      testID={testID}
    >
      {text}
    </Text>
  );
}

/** What the sections that do something have in common. */
export const pluginSectionStyles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3] },
  strong: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  error: { color: theme.colors.warningCritical },
  success: { color: theme.colors.success },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: ui.space[2] },
  start: { justifyContent: 'flex-start' },
  divider: { height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.divider },
}));
