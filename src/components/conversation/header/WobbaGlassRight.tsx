/** The actions at the right of the glass header. The window's layout decides which of them are visible. */
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassAction } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** Whether the persona's memory has changed or could not be updated. */
export type WobbaMemoryBadge = 'none' | 'new' | 'failed';

type WobbaHeaderActionKey = 'pending' | 'paneToggle' | 'memory' | 'call' | 'threads' | 'search';

const ORDERS: Record<'row' | 'pill', readonly WobbaHeaderActionKey[]> = {
  row: ['pending', 'paneToggle', 'memory', 'call', 'threads', 'search'],
  pill: ['search', 'paneToggle', 'memory', 'call', 'pending', 'threads'],
};

export function WobbaGlassRight({
  visibleButtons,
  arrangement,
  pending,
  paneToggle,
  memory,
  call,
  threadsPill,
  search,
}: {
  visibleButtons: readonly string[];
  /** With "pill", the header's capsule arranges the actions. */
  arrangement: 'row' | 'pill';
  pending?: ReactNode;
  paneToggle?: ReactNode;
  memory?: ReactNode;
  call?: ReactNode;
  threadsPill?: ReactNode;
  search?: ReactNode;
}) {
  const slots = { pending, paneToggle, memory, call, threads: threadsPill, search };
  const actions = ORDERS[arrangement]
    .filter((key) => visibleButtons.includes(key) && slots[key])
    .map((key) => <Fragment key={key}>{slots[key]}</Fragment>);
  if (actions.length === 0) return null;
  return arrangement === 'row' ? <View style={styles.row}>{actions}</View> : actions;
}

export function WobbaMemoryAction({
  onPress,
  badge = 'none',
}: {
  onPress: () => void;
  badge?: WobbaMemoryBadge;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <GlassAction label={t('i18nMerge.memory')} onPress={onPress} testID="header-memory">
      <Icon name="reader-outline" size={19} color={colors.text} />
      {badge !== 'none' && <View style={[styles.dot, badge === 'failed' && styles.failed]} />}
    </GlassAction>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  dot: {
    position: 'absolute',
    top: 3,
    right: 3,
    width: 8,
    height: 8,
    borderRadius: ui.radius.pill,
    pointerEvents: 'none',
    backgroundColor: theme.colors.radio.active,
  },
  failed: { backgroundColor: theme.colors.warningCritical },
}));
