import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DiskLevel } from '@/sync/machines/diskPressure';
import { ui } from '@/theme/sizeTokens';
import { diskPressureTitle } from './diskPressure';

/** These colours are the same in every theme. */
const COLORS = { notice: '#E8A400', urgent: '#D93025', critical: '#D93025' };

/** Marks the link to the storage settings while a disk is almost full. */
export function DiskPressureDot({ level }: { level: DiskLevel }) {
  if (level === 'ok') return null;
  return (
    <View
      accessibilityRole="image"
      accessibilityLabel={diskPressureTitle(level)}
      style={[styles.dot, { backgroundColor: COLORS[level] }]}
    />
  );
}

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: ui.radius.pill },
});
