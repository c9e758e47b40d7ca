/** A persona in a list: its mascot, rings that show its activity, and the number of requests that wait for the user. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { badgeLabel, type WobbaBadge } from '@/attention/decisionViews';
import { Text } from '@/components/ui/Text';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import {
  AVATAR_RING_WIDTH,
  avatarGeometry,
  type WobbaAvatarState,
  wobbaListIndicator,
  wobbaMotionPlan,
} from '@/sync/personas/avatarState';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { WobbaMascot } from './WobbaMascot';
import { WobbaWorkingBob, WobbaWorkingRing } from './WobbaWorking';

export function WobbaAvatar({
  color,
  badge,
  size = 10,
  badgePlacement = 'inline',
  state = 'idle',
}: {
  color?: string | null;
  badge: WobbaBadge;
  /** Size of the mascot, without the rings around it. */
  size?: number;
  /** With "none", the caller shows the count. */
  badgePlacement?: 'inline' | 'none';
  state?: WobbaAvatarState;
}) {
  const { text } = useUnistyles().theme.colors;
  const indicator = wobbaListIndicator(state, useReduceMotion());
  const { box } = avatarGeometry(size);
  const mascotSize = box - 2 * AVATAR_RING_WIDTH;
  const ringColor = color || text;
  return (
    <View style={styles.row}>
      <View style={[styles.box, { width: box, height: box }]}>
        {badge.ring && <View style={[styles.badgeRing, { borderColor: ringColor }]} />}
        <WobbaWorkingRing box={box} color={ringColor} indicator={indicator} />
        <WobbaWorkingBob active={indicator === 'spinning'}>
          <WobbaMascot color={color} size={mascotSize} state={state} />
        </WobbaWorkingBob>
        {/* A small mascot looks the same while it waits. */}
        {state === 'waiting' && !wobbaMotionPlan(mascotSize, false) && <View style={styles.waiting} />}
      </View>
      {badgePlacement === 'inline' && <WobbaBadgePill badge={badge} />}
    </View>
  );
}

export function WobbaBadgePill({ badge: { count, tone } }: { badge: WobbaBadge }): ReactNode {
  const label = badgeLabel(count);
  if (!label) return null;
  const active = tone === 'active';
  return (
    <View accessibilityLabel={`${label} ${tone}`} style={[styles.pill, active && styles.activePill]}>
      <Text style={[styles.count, active && styles.activeCount]}>{label}</Text>
    </View>
  );
}

/** The count in a list row, with a label that says to screen readers what is counted. */
export function WaitingCount({ badge }: { badge: WobbaBadge }): ReactNode {
  if (badge.count <= 0) return null;
  return (
    <View role="img" accessibilityLabel={t('i18nWobba.pendingCount', { count: badge.count })}>
      <WobbaBadgePill badge={badge} />
    </View>
  );
}

const PILL_HEIGHT = 16;
const WAITING_DOT_SIZE = 6;

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  box: { alignItems: 'center', justifyContent: 'center' },
  badgeRing: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    borderWidth: AVATAR_RING_WIDTH,
    borderRadius: ui.radius.pill,
  },
  waiting: {
    position: 'absolute',
    top: -1,
    right: -1,
    width: WAITING_DOT_SIZE,
    height: WAITING_DOT_SIZE,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.warningCritical,
  },
  pill: {
    minWidth: PILL_HEIGHT,
    minHeight: PILL_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[1],
    borderRadius: PILL_HEIGHT / 2,
    backgroundColor: theme.colors.surfacePressed,
  },
  activePill: { backgroundColor: theme.colors.text },
  count: {
    fontSize: 10,
    lineHeight: 12,
    // As in `CountBadge`.
    _web: { lineHeight: 'normal' },
    ...semiBoldText(),
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  activeCount: { color: theme.colors.surface },
}));
