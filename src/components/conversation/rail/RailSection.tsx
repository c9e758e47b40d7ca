/** The building blocks of the rail beside a conversation. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * Shared by the header, the rows and the icon at the end of a link. The icon at a link's start is
 * sized by the spacing scale instead.
 */
const ICON_SIZE = 14;
/**
 * Enlarges the area that reacts to a press around the low header, without changing the layout.
 */
const HEADER_SLOP = 6;
/**
 * Works with the value's maximum width of 65% to keep a label readable beside a long value: in a
 * row 200 wide, the value stops at 130.
 */
const LABEL_MIN_WIDTH = 64;

/**
 * A framed block with a header and content. It holds no state of its own: the caller keeps
 * expanded and changes it in onToggle, so passing one without the other doesn't give a working
 * toggle.
 */
export function Section({
  title,
  icon,
  trailing,
  trailingTestID,
  expanded,
  onToggle,
  testID,
  children,
}: {
  title: string;
  icon: IconName;
  /** A short value that also shows while the section is collapsed. */
  trailing?: string | number;
  trailingTestID?: string;
  expanded?: boolean;
  /** Without this, the section is always open. */
  onToggle?: () => void;
  testID?: string;
  children: ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // Without onToggle the value of expanded is ignored. With it, an undefined expanded counts as
  // collapsed.
  const isOpen = !onToggle || expanded;
  // A fixed section passes no aria-expanded and has no chevron, so it isn't announced as something
  // to open. A trailing 0 still shows, since the check is only for undefined. Collapsing unmounts
  // the children, which lose any state they hold.
  return (
    <Surface border padding={3} style={styles.section} testID={testID}>
      <PlainPressable
        aria-expanded={onToggle && expanded}
        hitSlop={HEADER_SLOP}
        onPress={onToggle}
        style={styles.header}
      >
        <Icon name={icon} size={ICON_SIZE} color={textSecondary} />
        <Text numberOfLines={1} role="heading" aria-level={2} style={styles.title}>
          {title}
        </Text>
        {trailing !== undefined && (
          <Text style={styles.trailing} testID={trailingTestID}>
            {trailing}
          </Text>
        )}
        {onToggle && (
          <Icon name={expanded ? 'chevron-up' : 'chevron-down'} size={ICON_SIZE} color={textSecondary} />
        )}
      </PlainPressable>
      {isOpen && children}
    </Surface>
  );
}

/** A label with its value. Renders nothing if the value is unknown. */
export function Row({
  label,
  value,
  icon,
  onPress,
}: {
  label: string;
  value: string | number | null | undefined;
  icon?: IconName;
  onPress?: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // Spelled out case by case because 0 is a real value: a plain falsy check would also drop the
  // rows that report a count of 0.
  if (value === undefined || value === null || value === '') return null;
  return (
    <PlainPressable onPress={onPress} style={styles.row}>
      {icon && (
        <View style={styles.rowIcon}>
          <Icon name={icon} size={ICON_SIZE} color={textSecondary} />
        </View>
      )}
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      <Text numberOfLines={2} style={styles.value}>
        {value}
      </Text>
    </PlainPressable>
  );
}

/**
 * Wraps LinkRows. Its negative vertical margin takes back part of the padding that the links
 * bring, which would otherwise add to the gap of the section.
 */
export function LinkList({ testID, children }: { testID?: string; children: ReactNode }) {
  return (
    <View style={styles.links} testID={testID}>
      {children}
    </View>
  );
}

/** A link to a file or a page. */
export function LinkRow({
  icon,
  iconColor,
  title,
  detail,
  endIcon,
  active = false,
  onPress,
  testID,
}: {
  icon: IconName;
  iconColor?: string;
  title: string;
  /**
   * Required, but it may be empty; then the title stands alone. The double negation below turns
   * empty text into false, as React Native doesn't accept a bare string inside a View.
   */
  detail: string;
  endIcon: IconName;
  /**
   * Marks the link with the pressed surface color as a lasting background, for example while its
   * target is open.
   */
  active?: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // Title and detail are cut after one line each. That relies on minWidth 0 in the words style,
  // which lets the column shrink below the width of its text and keeps the end icon in view.
  return (
    <PlainPressable
      feedback="fill"
      onPress={onPress}
      style={[styles.link, active && styles.activeLink]}
      testID={testID}
    >
      <Icon name={icon} size={ui.space[4]} color={iconColor ?? textSecondary} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.linkTitle}>
          {title}
        </Text>
        {!!detail && (
          <Text numberOfLines={1} style={styles.detail}>
            {detail}
          </Text>
        )}
      </View>
      <Icon name={endIcon} size={ICON_SIZE} color={textSecondary} />
    </PlainPressable>
  );
}

/**
 * The negative margins belong to paddings: a link's horizontal margin and its padding use the same
 * step of the spacing scale, so changing one alone would shift its text out of line with the other
 * rows.
 */
const styles = StyleSheet.create((theme) => ({
  section: { gap: ui.space[2] },
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.label, ...semiBoldText(), flex: 1, color: theme.colors.text },
  trailing: { ...ui.type.caption, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', gap: ui.space[2] },
  // Aligns the icon with the first line.
  rowIcon: { height: ui.type.caption.lineHeight, justifyContent: 'center' },
  label: { ...ui.type.caption, flex: 1, minWidth: LABEL_MIN_WIDTH, color: theme.colors.textSecondary },
  value: {
    ...ui.type.caption,
    ...semiBoldText(),
    maxWidth: '65%',
    textAlign: 'right',
    color: theme.colors.text,
  },
  // The rows have a padding of their own.
  links: { marginVertical: -ui.space[1] },
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    // The background extends beyond the text, which stays aligned with that of the other rows.
    marginHorizontal: -ui.space[2],
    padding: ui.space[2],
    borderRadius: ui.radius.control,
  },
  activeLink: { backgroundColor: theme.colors.surfacePressed },
  words: { flex: 1, minWidth: 0 },
  linkTitle: { ...ui.type.label, color: theme.colors.text },
  detail: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
