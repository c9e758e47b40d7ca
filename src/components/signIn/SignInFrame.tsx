/** The frame of both sign-in forms: a panel in the centre of the window, over moving waves. */
import { createContext, type ReactNode, use } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { AnimatedGeometricBackground } from './AnimatedGeometricBackground';
import { HomeHeaderNotAuth } from './HomeHeaderNotAuth';

/** Closes a sign-in that has a screen of its own. Undefined if it replaces another screen. */
export const LeaveSignIn = createContext<(() => void) | undefined>(undefined);

type SignInFrameProps = { children: ReactNode; maxWidth?: number; testID: string };

export function SignInFrame({ children, maxWidth = ui.content.dialog, testID }: SignInFrameProps) {
  const leave = use(LeaveSignIn);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={styles.page} testID={testID}>
      <AnimatedGeometricBackground />
      <HomeHeaderNotAuth onBack={leave} />
      <ScreenScroll
        center
        keyboard
        contentContainerStyle={[styles.content, { paddingBottom: bottom + ui.space[10] }]}
      >
        <Surface border padding={6} style={[styles.panel, { maxWidth }]}>
          {children}
        </Surface>
      </ScreenScroll>
    </View>
  );
}

type SignInHeadingProps = { eyebrow?: string; title: string; subtitle?: string };

export function SignInHeading({ eyebrow, title, subtitle }: SignInHeadingProps) {
  return (
    <View style={styles.heading}>
      {!!eyebrow && <Text style={styles.eyebrow}>{eyebrow}</Text>}
      <Text style={styles.title} accessibilityRole="header">
        {title}
      </Text>
      {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: { alignItems: 'center', padding: ui.space[4] },
  panel: {
    width: '100%',
    gap: ui.space[5],
    borderRadius: ui.radius.dialog,
    boxShadow: '0 1px 2px rgba(0, 0, 0, 0.04), 0 16px 48px rgba(0, 0, 0, 0.1)',
  },
  heading: { gap: ui.space[2] },
  eyebrow: {
    ...ui.type.caption,
    ...semiBoldText(),
    color: theme.colors.textSecondary,
    letterSpacing: 0.8,
    textTransform: 'uppercase',
  },
  title: { ...ui.type.display, ...semiBoldText(), letterSpacing: -0.4 },
  subtitle: { ...ui.type.body, color: theme.colors.textSecondary },
}));
