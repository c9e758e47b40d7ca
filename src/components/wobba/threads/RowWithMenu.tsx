/**
 * A row with a menu, which a secondary click opens or, while the pointer is over the row, a button at its end. A finger has
 * neither, and holds the row.
 */
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { ContextMenu, type ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import type { AnchorRef } from '@/components/ui/popover/useAnchorRect';
import { useHoverReveal } from '@/hooks/useHoverReveal';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const MENU_WIDTH = 220;
/** What the row must leave free at its end. */
export const MENU_BUTTON_WIDTH = ui.control.compact;

export function RowWithMenu({
  buildMenu,
  children,
}: {
  buildMenu: () => readonly ContextMenuEntry[];
  /** Hears whether the button lies over the row's end, and what a long press does. */
  children: (hasButton: boolean, openMenu: () => void) => ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { hovered, hoverProps } = useHoverReveal({ hideDelayMs: 0 });
  // The row's own function opens the menu, and a ref must not be read while it is drawn.
  const [row, setRow] = useState<View | null>(null);
  const button = useRef<View>(null);
  const onContextMenu = useContextMenuTrigger(buildMenu, { width: MENU_WIDTH });
  const hasButton = hovered && buildMenu().length > 0;
  const openUnder = async (place: AnchorRef) => {
    const entries = buildMenu();
    if (entries.length === 0) return;
    ContextMenu.open({ point: await measureAnchorPoint(place), entries, width: MENU_WIDTH });
  };
  return (
    <View ref={setRow} {...hoverProps} {...{ onContextMenu }}>
      {children(hasButton, () => void openUnder({ current: row }))}
      {hasButton && (
        <View ref={button} style={styles.button}>
          <IconButton
            icon="ellipsis-horizontal"
            label={t('wobbaUi.more')}
            color={textSecondary}
            onPress={() => void openUnder(button)}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  button: { position: 'absolute', top: 0, bottom: 0, right: 0, justifyContent: 'center' },
});
