import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** A ring in the persona's colour. Today its initial stands in it, in place of a mascot. */
export function WobbaFace({ name, color, size }: { name: string; color?: string; size: number }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [initial = ''] = name.trim();
  const ring = { borderColor: color || textSecondary, borderWidth: Math.max(1.5, size / 40) };
  return (
    <View aria-hidden style={[styles.face, ring, { width: size, height: size }]}>
      <Text style={[styles.initial, { fontSize: size * 0.42 }]}>{initial.toUpperCase()}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  face: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  initial: { ...semiBoldText(), color: theme.colors.text },
}));
