/** The looks that cards, their pager and the lists of what waits have in common. */
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

export const dockStyles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[3] },
  /** Around all that an agent asks at a time. */
  frame: {
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    // The divider's own colour can't be told from the panel's.
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panel,
  },
  /** Apart from what stands around it in a conversation. */
  apart: { marginHorizontal: ui.space[4], marginVertical: ui.space[2] },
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
  summary: {
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  detailRow: { flexDirection: 'row', gap: ui.space[3] },
  detailLabel: { ...ui.type.caption, width: 76, color: theme.colors.textSecondary },
  detailValue: { ...ui.type.caption, color: theme.colors.text },
  monospace: Typography.mono(),
  /** The answers. Those that decide most stand last, and a finger meets only one of them. */
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
  },
}));
