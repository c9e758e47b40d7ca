/*
 * Styles a file's card as a bordered row with a flexible main part, its words and an action at the
 * end. Both `main` and `words` set `minWidth: 0`, without which a long name or path could push the
 * action out of the card.
 */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export const fileCardStyles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    marginVertical: ui.space[2],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surface,
  },
  main: {
    flex: 1,
    minWidth: 0,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  path: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  action: { paddingRight: ui.space[3] },
}));
