import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { BlurFill, canBlur } from '../layer/BlurFill';

const CARD_BLUR = 56;

/** The card of dialogs. In a sheet, it is attached to the window's bottom edge. */
export function GlassCard({
  isSheet = false,
  style,
  testID,
  children,
}: {
  isSheet?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}) {
  const { theme } = useUnistyles();
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      testID={testID}
      style={[styles.card, isSheet && styles.sheet, theme.dark ? styles.darkCard : styles.lightCard, style]}
    >
      <View style={[StyleSheet.absoluteFill, styles.glass]}>
        <BlurFill intensity={CARD_BLUR} dark={theme.dark} />
        <View style={[StyleSheet.absoluteFill, theme.dark ? styles.darkTint : styles.lightTint]} />
      </View>
      <View style={[styles.content, isSheet && { paddingBottom: bottom }]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexShrink: 1,
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.dialog,
  },
  sheet: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  darkCard: { borderColor: 'rgba(255,255,255,0.12)', boxShadow: '0 20px 40px rgba(0,0,0,0.55)' },
  lightCard: { borderColor: 'rgba(0,0,0,0.10)', boxShadow: '0 20px 40px rgba(0,0,0,0.2)' },
  glass: { pointerEvents: 'none' },
  darkTint: { backgroundColor: canBlur ? 'rgba(22,22,22,0.76)' : 'rgb(22,22,22)' },
  lightTint: { backgroundColor: canBlur ? 'rgba(250,250,250,0.78)' : 'rgb(250,250,250)' },
  content: { flexGrow: 1, flexShrink: 1, minHeight: 0, overflow: 'hidden' },
});
