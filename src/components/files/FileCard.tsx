/*
 * Draws a file as a card and connects press, long press, hover, focus and context menu to its
 * actions. The menu hook decides from the path and the device which actions there are. Hover and
 * focus request the list of applications early, and the menu reads whatever has arrived when it is
 * built. Cards can stand alone, hugging their content, or fill a shared column.
 */
import type { ReactNode } from 'react';
import { type GestureResponderEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/chat/selection/useBubbleSelection';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { useLocalFileMenu } from './useLocalFileMenu';

export type FileCardProps = {
  /**
   * Also picks the icon, so it should keep the file's extension.
   */
  name: string;
  subtitle: string;
  /**
   * The target of the menu's actions. An `http` or `https` address gets no local actions, even
   * with `canUseLocalFilesystem` set.
   */
  absolutePath: string;
  /** The file lies on this device. */
  canUseLocalFilesystem: boolean;
  /**
   * Turns off the local actions as well as the press, and hides the chevron.
   */
  disabled?: boolean;
  /**
   * Runs on a press and also as the menu's preview, without the path that the menu passes.
   */
  onOpen: () => void;
  /** Names the kind of card in the log. */
  reason: string;
  /** As wide as its column. */
  fill?: boolean;
  testID?: string;
};

export function FileCard(props: FileCardProps) {
  const { name, subtitle, absolutePath, canUseLocalFilesystem, disabled, onOpen, reason, fill, testID } =
    props;
  const { theme } = useUnistyles();
  const menu = useLocalFileMenu({
    target: absolutePath,
    canUseLocalFilesystem: canUseLocalFilesystem && !disabled,
    onPreview: onOpen,
    reason,
  });
  // The entries are built on opening, not while rendering: the applications arrive in a ref, which
  // causes no new render, so entries made earlier could lack them.
  const onContextMenu = useContextMenuTrigger(() => (menu.nativeAllowed ? menu.buildEntries() : null), {
    width: 200,
  });
  const openBubbleMenu = useCardLongPress();
  // Opens the menu at the finger; a missing coordinate counts as 0.
  const openOwnMenu = ({ nativeEvent: { pageX = 0, pageY = 0 } }: GestureResponderEvent) =>
    ContextMenu.open({ point: { x: pageX, y: pageY }, entries: menu.buildEntries(), width: 220 });

  // A long press opens the file's own menu where the Android actions exist, and otherwise goes to
  // the chat bubble's handler. `onPress` is wrapped so that `onOpen` doesn't receive the press
  // event.
  return (
    <PlainPressable
      testID={testID}
      disabled={disabled}
      onPress={() => onOpen()}
      onLongPress={menu.kind === 'android' ? openOwnMenu : openBubbleMenu}
      onHoverIn={menu.prefetchApplications}
      onFocus={menu.prefetchApplications}
      {...{ onContextMenu }}
      style={[styles.card, fill ? styles.filling : styles.hugging]}
    >
      <View style={styles.icon}>
        <FileIcon fileName={name} />
      </View>
      <View style={[styles.words, !fill && styles.narrow]}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      </View>
      {!disabled && <Icon name="chevron-forward" size={16} color={theme.colors.textSecondary} />}
    </PlainPressable>
  );
}

/** A bubble's cards beneath each other, all as wide as the widest. They fill it. */
export function FileCardColumn({ atEnd = false, children }: { atEnd?: boolean; children: ReactNode }) {
  // The outer view picks the side and hugs its content; the inner one sets the width, from 220 to
  // 360, that filling cards stretch to.
  return (
    <View style={[styles.column, atEnd && styles.atEnd]}>
      <View style={styles.columnWidth}>{children}</View>
    </View>
  );
}

/**
 * `hugging` and `columnWidth` share the least width of 220, so a short name gives the same card
 * alone or in a column. `words` may shrink, so a long name is cut off before it pushes out the
 * icon or chevron.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[2],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: 14,
    backgroundColor: theme.colors.surface,
  },
  filling: { alignSelf: 'stretch' },
  hugging: { alignSelf: 'flex-start', minWidth: 220, maxWidth: '100%' },
  // The limit of the column is that of a narrower bubble.
  column: { alignSelf: 'flex-start', maxWidth: '100%', marginTop: ui.space[2], marginBottom: ui.space[1] },
  atEnd: { alignSelf: 'flex-end' },
  columnWidth: { minWidth: 220, maxWidth: 360, gap: 6 },
  icon: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: theme.colors.surfaceHighest,
  },
  words: { flexGrow: 1, flexShrink: 1 },
  // Makes the card at most 360 wide; its own limit is that of a narrower bubble.
  narrow: { maxWidth: 262 },
  name: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
