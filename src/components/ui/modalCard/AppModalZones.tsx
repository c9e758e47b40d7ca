/** The header, body and footer of a dialog's card. */
import { type ReactNode, use, useRef } from 'react';
import { type LayoutChangeEvent, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { revealFocus } from '@/platform/revealFocus';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { touchGap } from '../hitArea';
import { PressGuard } from '../PressGuard';
import { AppSheetScrollContext } from '../sheet/sheetScroll';
import { Text } from '../Text';
import { MODAL_TYPOGRAPHY } from './cardRules';
import { useDialogWords } from './dialogWords';
import { ModalButton, ModalCloseButton } from './ModalButton';

export function AppModalHeader({
  title,
  subtitle,
  onClose,
  leftLabel,
  rightLabel,
  onRightPress,
  rightDisabled,
  rightDestructive,
  accessory,
}: {
  title: string;
  subtitle?: string;
  onClose?: () => void;
  /** Label of a second close button. It is shown only if `onClose` is given. */
  leftLabel?: string;
  rightLabel?: string;
  onRightPress?: () => void;
  rightDisabled?: boolean;
  rightDestructive?: boolean;
  accessory?: ReactNode;
}) {
  const { titleId, descriptionId } = useDialogWords();
  return (
    <View style={styles.header}>
      <View style={styles.words}>
        <Text id={titleId} accessibilityRole="header" numberOfLines={2} style={styles.title}>
          {title}
        </Text>
        {!!subtitle && (
          <Text id={descriptionId} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
      </View>
      <View style={styles.actions}>
        {!!leftLabel && onClose && <ModalButton label={leftLabel} variant="ghost" onPress={onClose} />}
        {!!rightLabel && (
          <ModalButton
            label={rightLabel}
            variant={rightDestructive ? 'destructive' : 'primary'}
            disabled={rightDisabled}
            onPress={onRightPress}
          />
        )}
        {accessory}
        {onClose && <ModalCloseButton onPress={onClose} />}
      </View>
    </View>
  );
}

export function AppModalBody({
  children,
  style,
  contentContainerStyle,
  testID,
}: {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  testID?: string;
}) {
  const reportScroll = use(AppSheetScrollContext);
  const scroll = useRef<ScrollView>(null);
  const height = useRef(0);
  // A soft keyboard takes room at the bottom, which may be where the focused field is.
  const keepFocusInView = ({ nativeEvent }: LayoutChangeEvent) => {
    const isSmaller = nativeEvent.layout.height < height.current;
    height.current = nativeEvent.layout.height;
    if (isSmaller && scroll.current) revealFocus(scroll.current);
  };
  return (
    <ScrollView
      ref={scroll}
      onLayout={keepFocusInView}
      testID={testID}
      keyboardShouldPersistTaps="handled"
      nestedScrollEnabled
      onScroll={reportScroll ? ({ nativeEvent }) => reportScroll(nativeEvent.contentOffset.y) : undefined}
      scrollEventThrottle={16}
      style={[style, styles.body]}
      contentContainerStyle={contentContainerStyle}
    >
      {children}
    </ScrollView>
  );
}

export function AppModalFooter({
  unasked = null,
  stacked = false,
  children,
}: {
  /** What the buttons approve, if it gives rights, money or access and comes by itself. */
  unasked?: unknown;
  stacked?: boolean;
  children: ReactNode;
}) {
  return (
    <PressGuard request={unasked} style={[styles.footer, stacked ? styles.stacked : styles.row]}>
      {children}
    </PressGuard>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: ui.space[4],
    minHeight: 72,
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[5],
    paddingBottom: ui.space[4],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  title: { ...MODAL_TYPOGRAPHY.title, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...MODAL_TYPOGRAPHY.body, ...Typography.default(), color: theme.colors.textSecondary },
  actions: { flexDirection: 'row', alignItems: 'center', gap: touchGap(ui.control.compact, ui.space[2]) },
  body: { flexGrow: 0, flexShrink: 1, minHeight: 0 },
  footer: {
    columnGap: ui.space[2],
    rowGap: touchGap(ui.control.compact, ui.space[2]),
    paddingHorizontal: ui.space[6],
    paddingTop: ui.space[3],
    paddingBottom: ui.space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' },
  stacked: { alignItems: 'stretch' },
}));
