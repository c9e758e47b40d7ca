/*
 * Draws one page of the settings sidebar as a pressable row and reports a press with the page's
 * id. It keeps no state: the parent decides on the selection and the badge, and does the
 * navigation. Pressable passes its interaction state to two functions, one for the background of
 * the row and one for the color of its content.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SettingsCategory, SettingsDestinationId } from '@/components/navigation/settingsDestinations';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SIDEBAR_ROW_ICON, sidebarRowLabel, sidebarRowStyle } from './sidebarRowStyle';

/** Only browsers report `hovered`. */
type RowState = { pressed: boolean; hovered?: boolean };

/** A page in the settings sidebar. The badge means that it contains something new. */
export const SettingsNavRow = memo(function SettingsNavRow({
  category,
  selected,
  badge,
  onPress,
}: {
  /**
   * Compared by identity in memo, so an unchanged page must keep the same object for the row to
   * skip a render.
   */
  category: SettingsCategory;
  selected: boolean;
  badge: boolean;
  /**
   * Receives the id, so one function can serve all rows. A new function on each render of the
   * parent would defeat memo.
   */
  onPress: (id: SettingsDestinationId) => void;
}) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  const { id, nav } = category;
  return (
    <Pressable
      role="button"
      aria-current={selected ? 'page' : undefined}
      onPress={() => onPress(id)}
      style={({ hovered, pressed }: RowState) => [
        styles.row,
        (selected || hovered || pressed) && styles.active,
      ]}
      testID={`settings-nav-${id}`}
    >
      {({ hovered }: RowState) => {
        // Pressing changes only the background. Where hovered is not reported, the color depends
        // on the selection alone.
        const color = selected || hovered ? text : textSecondary;
        return (
          <>
            <View style={styles.icon}>
              <Icon name={nav.icon} size={16} color={color} />
            </View>
            <Text numberOfLines={1} style={[styles.label, { color }]}>
              {nav.label}
            </Text>
            {badge && (
              <View
                role="img"
                accessibilityLabel={t('wobbaUi.unread')}
                style={styles.dot}
                testID={`settings-nav-${id}-dot`}
              />
            )}
          </>
        );
      }}
    </Pressable>
  );
});

/**
 * The negative offset equals the width of the outline, so the focus ring is drawn within the row's
 * bounds and isn't cut off by a scrolling parent.
 */
const styles = StyleSheet.create((theme) => ({
  row: {
    ...sidebarRowStyle(theme.colors.sidebar.rowSelected),
    _web: {
      '_focus-visible': {
        outlineStyle: 'solid',
        outlineWidth: 2,
        outlineOffset: -2,
        outlineColor: theme.colors.overlay.focusRing,
      },
    },
  },
  active: { backgroundColor: theme.colors.sidebar.rowSelected },
  icon: { width: SIDEBAR_ROW_ICON, alignItems: 'center' },
  label: { ...sidebarRowLabel, ...semiBoldText() },
  dot: {
    width: 8,
    height: 8,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.radio.active,
  },
}));
