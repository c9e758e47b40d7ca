/** The frame of a settings page: one scrolling column that begins with the page's title. */
import { type ReactNode, useCallback, useRef } from 'react';
import { type ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { touchGap } from '../hitArea';
import { KeyboardScroll } from '../KeyboardScroll';
import { useContentWidth } from '../layout/contentWidth';
import { Text } from '../Text';
import { isMacTauri } from '../window/hostWindow';
import { pageBodyStyle } from './PageTitleBlock';
import { PageTopBar } from './PageTopBar';
import { RevealInPage } from './revealInPage';
import { useSettingsDetailEmbedded } from './settingsEmbedding';

/** Distance between a focused input and the soft keyboard, in points. It leaves room for the rest of a form's row. */
const KEYBOARD_GAP = 96;

export type SettingsPageProps = {
  title?: string;
  subtitle?: string;
  /**
   * Shown beside the title, or alone where the title is drawn elsewhere. On a standalone page it is at the end of the bar
   * above.
   */
  titleAccessory?: ReactNode;
  /** For a page without a header above it, which then needs its own back button. */
  standalone?: boolean;
  children?: ReactNode;
  maxWidth?: number;
  /** From `usePullToRefresh`. */
  refreshControl?: ScrollViewProps['refreshControl'];
  contentStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

export function SettingsPage({
  title,
  subtitle,
  titleAccessory,
  standalone = false,
  children,
  maxWidth = ui.content.reading,
  refreshControl,
  contentStyle,
  testID,
}: SettingsPageProps) {
  const embedded = useSettingsDetailEmbedded();
  const { gutter } = useContentWidth();
  const insets = useSafeAreaInsets();
  const scroll = useRef<ScrollView>(null);
  const column = useRef<View>(null);
  // Its identity matters, since parts of the page use it in an effect.
  const reveal = useCallback((part: View) => {
    if (!column.current) return;
    part.measureLayout(column.current, (_x, y) => scroll.current?.scrollTo({ y, animated: true }));
  }, []);
  const padding = {
    // The header above the page keeps clear of the safe area. Without the padding below the bar of a standalone page, the
    // page would clip the touch area of a button at its top.
    paddingTop: embedded ? 0 : standalone ? touchGap(ui.control.compact, 0) / 2 : ui.space[6],
    paddingBottom: ui.space[8] + (embedded ? 0 : insets.bottom),
    paddingHorizontal: gutter,
  };
  const scrolled = (
    <KeyboardScroll
      ref={scroll}
      bottomOffset={KEYBOARD_GAP}
      keyboardShouldPersistTaps="handled"
      style={[styles.page, embedded && isMacTauri() && styles.translucent]}
      contentContainerStyle={padding}
      showsVerticalScrollIndicator={false}
      refreshControl={refreshControl}
      testID={testID}
    >
      <View ref={column} style={[pageBodyStyle, { maxWidth }, contentStyle]}>
        {embedded ? (
          titleAccessory && <View style={styles.accessory}>{titleAccessory}</View>
        ) : (
          <View style={styles.heading}>
            <View style={styles.titleRow}>
              {/* The header above already names the page. */}
              <Text accessibilityRole="header" aria-level={standalone ? 1 : 2} style={styles.title}>
                {title}
              </Text>
              {!standalone && titleAccessory}
            </View>
            {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
          </View>
        )}
        <RevealInPage value={reveal}>{children}</RevealInPage>
      </View>
    </KeyboardScroll>
  );
  // One structure for both forms, since a change of the window may turn one into the other while the user types.
  return (
    <View style={standalone ? styles.page : styles.fill}>
      {standalone && <PageTopBar right={titleAccessory} />}
      {scrolled}
    </View>
  );
}

export type SettingsSectionProps = { title?: string; children?: ReactNode; style?: StyleProp<ViewStyle> };

export function SettingsSection({ title, children, style }: SettingsSectionProps) {
  return (
    <View style={[styles.section, style]}>
      {!!title && (
        <Text accessibilityRole="header" aria-level={2} style={styles.sectionTitle}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  fill: { flex: 1 },
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  // The desktop window's own background shows through, as in the title above.
  translucent: { backgroundColor: 'transparent' },
  accessory: { alignItems: 'flex-end', marginBottom: ui.space[3] },
  heading: { gap: ui.space[1], marginBottom: ui.space[6] },
  titleRow: {
    // Lies above the subtitle, which would otherwise take presses on the lower edge of a small button.
    zIndex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[3],
  },
  // A word that is longer than the line breaks.
  title: { ...ui.type.display, ...semiBoldText(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  subtitle: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  section: { gap: ui.space[2], marginBottom: ui.space[5] },
  sectionTitle: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
}));
