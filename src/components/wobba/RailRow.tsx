/** A row of the sidebar, and of other lists in the same style. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchSize } from '@/components/ui/hitArea';
import type { SecondaryClick } from '@/components/ui/menu/useContextMenuTrigger';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** "pick" rows always have two lines, even if the second is empty. */
export type RailRowVariant = 'rail' | 'pick';

export type RailRowProps = {
  leading?: ReactNode;
  label: string;
  /** For screen readers. */
  hint?: string;
  subtitle?: string;
  trailing?: ReactNode;
  variant?: RailRowVariant;
  active?: boolean;
  disabled?: boolean;
  /** A lower row with a single line. */
  dense?: boolean;
  onPress: () => void;
  onLongPress?: () => void;
  /** Called for a secondary click. */
  onContextMenu?: (event: SecondaryClick) => void;
  testID?: string;
};

export function RailRow({
  leading,
  label,
  hint,
  subtitle,
  trailing,
  variant = 'rail',
  active = false,
  disabled = false,
  dense = false,
  onPress,
  onLongPress,
  onContextMenu,
  testID,
}: RailRowProps) {
  return (
    <PlainPressable
      aria-current={active ? 'page' : undefined}
      accessibilityHint={hint}
      disabled={disabled}
      onPress={onPress}
      onLongPress={onLongPress}
      feedback="select"
      style={[
        styles.row,
        variant === 'pick' && styles.pickRow,
        dense && styles.denseRow,
        active && styles.active,
      ]}
      testID={testID}
      {...{ onContextMenu }}
    >
      {leading}
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        {!!subtitle && !dense && (
          <Text numberOfLines={1} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
      </View>
      {trailing}
    </PlainPressable>
  );
}

export function RailSectionTitle({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={styles.sectionTitle}>
        {title}
      </Text>
      {children}
    </View>
  );
}

/** Marks a conversation with an unread reply. */
export function UnreadDot({ hasUnread, testID }: { hasUnread: boolean; testID?: string }) {
  const { radio } = useUnistyles().theme.colors;
  return (
    hasUnread && (
      <View
        role="img"
        accessibilityLabel={t('wobbaUi.unread')}
        style={[styles.unread, { backgroundColor: radio.active }]}
        testID={testID}
      />
    )
  );
}

const ROW_HEIGHT = touchSize(ui.control.compact);
const DENSE_ROW_HEIGHT = touchSize(24);
const PICK_ROW_HEIGHT = 64;
const DOT_SIZE = 8;

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
  },
  pickRow: { minHeight: PICK_ROW_HEIGHT },
  denseRow: { minHeight: DENSE_ROW_HEIGHT, paddingVertical: 0 },
  active: { backgroundColor: theme.colors.surfaceSelected },
  words: { flex: 1, minWidth: 0 },
  label: { ...ui.type.secondary, color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
  section: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: ui.space[3],
    paddingLeft: ui.space[2],
  },
  sectionTitle: { ...ui.type.caption, ...semiBoldText(), flex: 1, color: theme.colors.sidebar.sectionTitle },
  unread: { width: DOT_SIZE, height: DOT_SIZE, borderRadius: ui.radius.pill },
}));
