/** The looks that cards, their pager and the lists of what waits have in common. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export const dockStyles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3] },
  /** A request that stands by itself in a conversation. */
  card: {
    marginHorizontal: ui.space[4],
    marginVertical: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.panel,
  },
  /** The same flush in a surface that is there already. */
  embedded: {
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[3],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  titleRow: { flexDirection: 'row', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0, justifyContent: 'center', gap: ui.space[1] },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  icon: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceRipple,
  },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  sourceLead: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
  error: { ...ui.type.secondary, color: theme.colors.textDestructive },
  summary: {
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfacePressed,
  },
  detailRow: { flexDirection: 'row', gap: ui.space[3] },
  detailLabel: { ...ui.type.caption, width: 76, color: theme.colors.textSecondary },
  detailValue: { ...ui.type.caption, color: theme.colors.text },
  monospace: Typography.mono(),
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: ui.space[2] },
}));
