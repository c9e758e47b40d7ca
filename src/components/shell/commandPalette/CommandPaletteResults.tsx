/*
 * Draws the palette's groups as a listbox and reports which row the user points at or presses. The
 * selection belongs to the caller: a pointer movement goes out through `onSelectionChange` and
 * comes back as `selected`, which highlights the row. A selection that came from elsewhere, such
 * as the arrow keys, scrolls its row into view instead. A ref shared by the hover handler and the
 * scroll effect tells the two apart. Commands are compared by identity, so `selected` must be one
 * of the objects in `categories`.
 */
import { useEffect, useRef } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { withMainModifier } from '@/utils/mainModifier';
import type { PaletteCommand, PaletteGroup } from './paletteFilter';

/**
 * Rows take their ids from the same prefix, so no command may have the id `list`.
 */
export const PALETTE_LIST_ID = 'command-palette-list';

/**
 * The row sets this id and the scroll effect looks it up, so command ids must be unique. A command
 * `session-abc` gives `command-palette-session-abc`.
 */
export const paletteRowId = ({ id }: PaletteCommand) => `command-palette-${id}`;

export function CommandPaletteResults({
  categories,
  selected,
  onSelectCommand,
  onSelectionChange,
}: {
  /**
   * Group titles serve as React keys and must differ, which `filterPaletteCommands` ensures by
   * collecting the groups in a map by title.
   */
  categories: readonly PaletteGroup[];
  selected: PaletteCommand | undefined;
  onSelectCommand: (command: PaletteCommand) => void;
  onSelectionChange: (command: PaletteCommand) => void;
}) {
  // The command that the pointer selected last. As a ref it can change without another drawing.
  const pointedAt = useRef<PaletteCommand>(null);
  useEffect(() => {
    // The list doesn't scroll for a row under the pointer, which would then point at another one.
    if (!selected || selected === pointedAt.current) return;
    // Forgetting the pointed row lets the keys scroll back to it. If the pointer chose row 3 and
    // the keys go to 4 and back to 3, the last step would otherwise not scroll.
    pointedAt.current = null;
    // `nearest` moves the list only as far as needed, and not at all for a row that is in full
    // view.
    document.getElementById(paletteRowId(selected))?.scrollIntoView({ block: 'nearest' });
  }, [selected]);

  // The ref is set before the selection is reported, because the effect that follows the new
  // selection reads it.
  const hover = (command: PaletteCommand) => {
    pointedAt.current = command;
    onSelectionChange(command);
  };

  // Without results there is no listbox, so no element has `PALETTE_LIST_ID`. The status role lets
  // screen readers announce the message.
  if (categories.length === 0) {
    return (
      <Text role="status" style={styles.empty}>
        {t('i18nMerge.noCommands')}
      </Text>
    );
  }
  return (
    <ScrollView
      style={styles.list}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      tabIndex={-1}
    >
      <div id={PALETTE_LIST_ID} role="listbox" style={LIST_PADDING}>
        {categories.map(({ title, commands }) => (
          <View key={title} role="group" aria-label={title}>
            <Text aria-hidden style={styles.heading}>
              {title}
            </Text>
            {commands.map((command) => (
              <CommandPaletteItem
                key={command.id}
                command={command}
                isSelected={command === selected}
                onPress={() => onSelectCommand(command)}
                onHover={() => hover(command)}
              />
            ))}
          </View>
        ))}
      </div>
    </ScrollView>
  );
}

function CommandPaletteItem({
  command,
  isSelected,
  onPress,
  onHover,
}: {
  command: PaletteCommand;
  isSelected: boolean;
  onPress: () => void;
  onHover: () => void;
}) {
  const { colors } = useUnistyles().theme;
  // The `!!` below turns an empty subtitle or shortcut into false, so that no bare string lands in
  // a View.
  const { title, subtitle, icon, shortcut } = command;
  return (
    <Pressable
      id={paletteRowId(command)}
      role="option"
      aria-selected={isSelected}
      tabIndex={-1}
      onPress={onPress}
      // This doesn't react to `onPointerEnter`, which also fires for a row that the keys scroll under a
      // resting pointer.
      onPointerMove={onHover}
      style={({ pressed }) => [styles.row, isSelected && styles.selectedRow, pressed && styles.pressedRow]}
    >
      {icon && (
        <View style={styles.tile}>
          <Icon name={icon} size={20} color={isSelected ? colors.text : colors.textSecondary} />
        </View>
      )}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={ui.type.body}>
          {title}
        </Text>
        {!!subtitle && (
          <Text numberOfLines={1} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
      </View>
      {!!shortcut && (
        <Text aria-hidden style={styles.shortcut}>
          {withMainModifier(shortcut)}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * A plain object, because it styles a DOM `div` and not a React Native view.
 */
const LIST_PADDING = { paddingBlock: ui.space[2] };

/**
 * Each row has a transparent border from the start, so selecting it only changes colours and moves
 * nothing. `pressedRow` comes last in the row's style list and so covers the background of
 * `selectedRow`.
 */
const styles = StyleSheet.create((theme) => ({
  // With this padding, scrolling to the first row of a group also shows its heading.
  list: { maxHeight: 420, _web: { scrollPaddingTop: 60, scrollPaddingBottom: ui.space[3] } },
  empty: { ...ui.type.body, padding: ui.space[8], textAlign: 'center', color: theme.colors.textSecondary },
  heading: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[8],
    paddingTop: ui.space[4],
    paddingBottom: ui.space[2],
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: theme.colors.textSecondary,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    marginHorizontal: ui.space[2],
    marginVertical: ui.space[1],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
  },
  selectedRow: { backgroundColor: theme.colors.surfaceSelected, borderColor: theme.colors.divider },
  pressedRow: { backgroundColor: theme.colors.surfacePressed },
  tile: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
  texts: { flex: 1, gap: ui.space[1] },
  subtitle: { ...ui.type.label, color: theme.colors.textSecondary },
  shortcut: {
    ...ui.type.caption,
    ...Typography.mono(),
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
    color: theme.colors.textSecondary,
  },
}));
