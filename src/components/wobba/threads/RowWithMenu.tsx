/**
 * A row with a context menu. It opens by a secondary click, by a button that appears at the row's end under
 * the pointer, or by a long press on touch screens.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { ContextMenu, type ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { measureAnchorPoint, useContextMenuTrigger } from '@/components/ui/menu/useContextMenuTrigger';
import type { AnchorRef } from '@/components/ui/popover/useAnchorRect';
import { lastInputModality } from '@/hooks/useFocusVisible';
import { useHoverReveal } from '@/hooks/useHoverReveal';
import { viewElement } from '@/platform/viewElement';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** The `menuWidth` of folders in lists of threads. */
export const FOLDER_MENU_WIDTH = 210;
/** The width that a row must leave free at its end. */
export const MENU_BUTTON_WIDTH = ui.control.compact;

export function RowWithMenu({
  buildMenu,
  menuWidth,
  replacesField = false,
  children,
}: {
  buildMenu: () => readonly ContextMenuEntry[];
  menuWidth?: number;
  /** Whether a text field stood here until now. The row takes its keyboard focus over. */
  replacesField?: boolean;
  /** Called with whether the button covers the row's end, and with a function that opens the menu for a long press. */
  children: (hasButton: boolean, openMenu: () => void) => ReactNode;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { hovered, hoverProps } = useHoverReveal({ hideDelayMs: 0 });
  // This is a state and no ref, because the function passed to `children` uses it, and a ref must not be read
  // during a render.
  const [row, setRow] = useState<View | null>(null);
  const button = useRef<View>(null);
  const onContextMenu = useContextMenuTrigger(buildMenu, { width: menuWidth });
  const hasButton = hovered && buildMenu().length > 0;
  useEffect(() => {
    if (!replacesField || lastInputModality() !== 'keyboard') return;
    // Otherwise the Enter that ended the field would also press the row.
    const timer = setTimeout(() => {
      if (document.activeElement === document.body)
        viewElement(row)?.querySelector<HTMLElement>('button, [role=button]')?.focus();
    });
    return () => clearTimeout(timer);
  }, [row, replacesField]);
  const openUnder = async (place: AnchorRef) => {
    const entries = buildMenu();
    if (entries.length === 0) return;
    ContextMenu.open({ point: await measureAnchorPoint(place), entries, width: menuWidth });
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
