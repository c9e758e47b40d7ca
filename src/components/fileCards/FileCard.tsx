import type { ReactNode } from 'react';
import { type GestureResponderEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useCardLongPress } from '@/components/ui/bubble/cardLongPress';
import { ContextMenu } from '@/components/ui/menu/contextMenu';
import { useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import { ui } from '@/theme/sizeTokens';
import { AttachmentCard } from './AttachmentCard';
import { useLocalFileMenu } from './useLocalFileMenu';

export type FileCardProps = {
  name: string;
  subtitle: string;
  absolutePath: string;
  /** The file lies on this device. */
  canUseLocalFilesystem: boolean;
  disabled?: boolean;
  onOpen: () => void;
  /** Names the kind of card in the log. */
  reason: string;
  /** Makes the card as wide as its list. */
  fill?: boolean;
  testID?: string;
};

export function FileCard(props: FileCardProps) {
  const { name, subtitle, absolutePath, canUseLocalFilesystem, disabled, onOpen, reason, fill, testID } =
    props;
  const menu = useLocalFileMenu({
    target: absolutePath,
    canUseLocalFilesystem: canUseLocalFilesystem && !disabled,
    onPreview: onOpen,
    reason,
  });
  const onContextMenu = useContextMenuTrigger(() => (menu.nativeAllowed ? menu.buildEntries() : null), {
    width: 200,
  });
  const openBubbleMenu = useCardLongPress();
  const openOwnMenu = ({ nativeEvent: { pageX = 0, pageY = 0 } }: GestureResponderEvent) =>
    ContextMenu.open({ point: { x: pageX, y: pageY }, entries: menu.buildEntries(), width: 220 });

  return (
    <AttachmentCard
      testID={testID}
      name={name}
      subtitle={subtitle}
      fill={fill}
      disabled={disabled}
      onPress={() => onOpen()}
      onLongPress={menu.kind === 'android' ? openOwnMenu : openBubbleMenu}
      onHoverIn={menu.prefetchApplications}
      onFocus={menu.prefetchApplications}
      pressedStyle={styles.pressed}
      {...{ onContextMenu }}
    />
  );
}

/** The cards of one message, below each other. */
export function FileCardColumn({ atEnd = false, children }: { atEnd?: boolean; children: ReactNode }) {
  return <View style={[styles.column, atEnd && styles.atEnd]}>{children}</View>;
}

const styles = StyleSheet.create({
  column: {
    alignItems: 'flex-start',
    gap: ui.space[2],
    marginTop: ui.space[2],
    marginBottom: ui.space[1],
  },
  atEnd: { alignItems: 'flex-end' },
  pressed: { opacity: 0.7 },
});
