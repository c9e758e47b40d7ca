import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function ControlSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text style={styles.title}>{title}</Text>
      {children}
    </View>
  );
}

/** Controls side by side, with a label below. */
export function ControlRow({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <View style={styles.row}>
      <View style={styles.controls}>{children}</View>
      {label && <Text style={styles.label}>{label}</Text>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: ui.space[4] },
  title: { ...ui.type.title, ...semiBoldText() },
  row: { gap: ui.space[2] },
  controls: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
  label: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
