/** A row with a menu, which a secondary click opens or, while the pointer is over the row, a button at its end. */
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { ContextMenu, type ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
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
  /** Hears whether the button lies over the row's end. */
  children: (hasButton: boolean) => ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { hovered, hoverProps } = useHoverReveal({ hideDelayMs: 0 });
  const place = useRef<View>(null);
  const onContextMenu = useContextMenuTrigger(buildMenu, { width: MENU_WIDTH });
  const hasButton = hovered && buildMenu().length > 0;
  const openAtButton = async () => {
    ContextMenu.open({
      point: await measureAnchorPoint(place),
      entries: buildMenu(),
      width: MENU_WIDTH,
    });
  };
  return (
    <View {...hoverProps} {...{ onContextMenu }}>
      {children(hasButton)}
      {hasButton && (
        <View ref={place} style={styles.button}>
          <IconButton
            icon="ellipsis-horizontal"
            label={t('wobbaUi.more')}
            color={textSecondary}
            onPress={() => void openAtButton()}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  button: { position: 'absolute', top: 0, bottom: 0, right: 0, justifyContent: 'center' },
});
