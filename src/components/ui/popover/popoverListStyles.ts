/** Styles of the lists that open in a popover. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * `ChoiceMenu` and `MenuRow` share these styles, so a change here affects both. A row has a
 * minimum height rather than a fixed one, which lets an entry with a hint grow. `minWidth: 0` in
 * `words` makes long text wrap instead of widening the row.
 */
export const popoverListStyles = StyleSheet.create((theme) => ({
  list: { padding: ui.space[1] },
  heading: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    color: theme.colors.textSecondary,
  },
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.secondary, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  divider: {
    height: StyleSheet.hairlineWidth,
    margin: ui.space[1],
    backgroundColor: theme.colors.divider,
  },
}));
