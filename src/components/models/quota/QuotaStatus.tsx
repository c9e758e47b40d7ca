/** A quota on one line of a status row, with its popover and the parts of that. */
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { clampPopoverSize, POPOVER_SIZES } from '@/components/ui/popover/overlayGeometry';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { QuotaText } from './QuotaText';

const MIN_WIDTH = 120;
const MAX_SHARE = 0.45;

export function QuotaStatus({
  text,
  color,
  isOpen,
  onToggle,
  children,
}: {
  text: string;
  /** By default, that of secondary text. */
  color?: string;
  isOpen: boolean;
  onToggle: (isOpen: boolean) => void;
  children: ReactNode;
}) {
  const anchor = useRef<View>(null);
  const { frame } = useOverlayBounds('popover');
  const { width, maxHeight } = clampPopoverSize(frame, POPOVER_SIZES.quota);
  return (
    <>
      <PlainPressable
        ref={anchor}
        aria-expanded={isOpen}
        hitSlop={6}
        onPress={() => onToggle(!isOpen)}
        style={{ flexShrink: 1, maxWidth: Math.max(MIN_WIDTH, frame.width * MAX_SHARE) }}
        testID="quota-status"
      >
        <QuotaText color={color} numberOfLines={1}>
          {text}
        </QuotaText>
      </PlainPressable>
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => onToggle(false)}
        placement="top-end"
        offset={ui.space[2]}
        width={width}
        maxHeight={maxHeight}
        testID="quota-popover"
      >
        <View style={styles.card}>{children}</View>
      </FloatingPopover>
    </>
  );
}

export function QuotaTitle({ children }: { children: string }) {
  return (
    <Text accessibilityRole="header" style={styles.title}>
      {children}
    </Text>
  );
}

export function QuotaNote({ children }: { children: string }) {
  return <Text style={styles.note}>{children}</Text>;
}

/** A limit, with what is left of it at the end of the line. */
export function QuotaLine({
  label,
  hint,
  value,
  valueColor,
}: {
  label: string;
  hint?: string | null;
  value: string;
  valueColor: string;
}) {
  return (
    <View style={styles.line}>
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        {!!hint && (
          <Text numberOfLines={1} style={styles.note}>
            {hint}
          </Text>
        )}
      </View>
      <QuotaText color={valueColor} style={styles.value}>
        {value}
      </QuotaText>
    </View>
  );
}

export function QuotaSection({ children }: { children: ReactNode }) {
  return <View style={styles.section}>{children}</View>;
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[2], padding: ui.space[3] },
  section: {
    gap: ui.space[2],
    paddingTop: ui.space[3],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0 },
  label: { ...ui.type.secondary, color: theme.colors.text },
  value: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
