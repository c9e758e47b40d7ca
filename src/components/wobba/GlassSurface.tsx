import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';

/** A translucent surface. Its size and corners are the caller's. */
export function GlassSurface({ style, children }: { style?: StyleProp<ViewStyle>; children?: ReactNode }) {
  return <View style={[styles.surface, style]}>{children}</View>;
}

const styles = StyleSheet.create((theme) => ({
  surface: {
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.overlay.glass,
  },
}));
