/** Lets the user choose between a plain conversation and one that starts with a goal. */

import { useEffect, useEffectEvent } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { PRODUCT_NAME } from '@/config/branding';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * Passed to `onChange` both when the user picks the plain conversation and when there is no
 * choice.
 */
const OWN_AGENT = 'norvo';

/**
 * Limits of the card's size. `margins` is the space left free on both sides together, not on each.
 */
const CARD = { minWidth: 280, maxWidth: 420, leastMaxHeight: 220, margins: 32 };

/**
 * Depending on `onCreateGoalSession`, this either draws a card with two rows or draws nothing and
 * reports the plain conversation by itself. The caller has to react to `onChange` in both cases.
 */
export function NorvoLauncher({
  onChange,
  title = PRODUCT_NAME,
  onCreateGoalSession,
}: {
  onChange: (agent: string) => void;
  title?: string;
  /** Without it there is no choice, and a plain conversation starts at once. */
  onCreateGoalSession?: () => void;
}) {
  const window = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  // The effect depends on this boolean and not on the callback, so a parent that passes a new
  // function at each drawing doesn't start it again.
  const hasChoice = !!onCreateGoalSession;
  // Calls the latest `onChange` without making it a dependency of the effect, where a new function
  // would report the choice a second time.
  const takePlain = useEffectEvent(() => onChange(OWN_AGENT));
  // Reporting waits for an effect because `onChange` may change the parent's state, which must not
  // happen during drawing. It also runs if the choice disappears later.
  useEffect(() => {
    if (!hasChoice) takePlain();
  }, [hasChoice]);
  if (!onCreateGoalSession) return null;

  const product = PRODUCT_NAME;
  // A window 375 wide gives 343, one 1200 wide stops at 420, and one 300 wide still gets 280.
  const width = Math.min(CARD.maxWidth, Math.max(CARD.minWidth, window.width - CARD.margins));
  // The safe areas are taken off as well: a height of 800 with insets of 47 and 34 leaves 687. In
  // a very low window the limit stays at 220, and the rows scroll inside the card.
  const maxHeight = Math.max(CARD.leastMaxHeight, window.height - top - bottom - CARD.margins);
  return (
    <GlassCard isSheet={false} style={{ width, maxHeight }}>
      <ScrollView contentContainerStyle={styles.content}>
        <Text role="heading" style={styles.heading}>
          {title}
        </Text>
        <LauncherRow
          icon="terminal-outline"
          title={t('i18nAuth.sessionTitle', { product })}
          detail={t('i18nAuth.sessionHint', { product })}
          onPress={() => onChange(OWN_AGENT)}
          testID="launcher-session"
        />
        <View style={styles.divider} />
        <LauncherRow
          icon="flag-outline"
          title={t('i18nAuth.goal')}
          detail={t('i18nAuth.goalHint', { product })}
          onPress={onCreateGoalSession}
          testID="launcher-goal"
        />
      </ScrollView>
    </GlassCard>
  );
}

function LauncherRow({
  icon,
  title,
  detail,
  disabled = false,
  onPress,
  testID,
}: {
  icon: IconName;
  title: string;
  detail: string;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
}) {
  // The icons take their colour as a prop, so it is read from the theme here and not in the
  // styles.
  const { colors } = useUnistyles().theme;
  return (
    <PlainPressable disabled={disabled} onPress={onPress} feedback="fill" style={styles.row} testID={testID}>
      <View style={styles.badge}>
        <Icon name={icon} size={18} color={colors.text} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.detail}>{detail}</Text>
      </View>
      {!disabled && <Icon name="chevron-forward" size={16} color={colors.textSecondary} />}
    </PlainPressable>
  );
}

/**
 * Rows have a minimum height and no fixed one, so a long detail text can wrap. `texts` takes up
 * the free width, which pushes the arrow to the row's end.
 */
const styles = StyleSheet.create((theme) => ({
  content: { padding: ui.space[2] },
  heading: { ...ui.type.heading, ...semiBoldText(), padding: ui.space[3], color: theme.colors.text },
  divider: {
    height: StyleSheet.hairlineWidth,
    marginHorizontal: ui.space[3],
    backgroundColor: theme.colors.divider,
  },
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.card,
  },
  badge: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.subtle,
  },
  texts: { flex: 1 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  detail: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
